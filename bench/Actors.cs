using Engine.Application;
using Engine.Scene;
using QUON.Common;

namespace Bench;

/// <summary>What characters need besides their packages.</summary>
internal static class Actors
{
    public static readonly string[] Parts = ["slim", "hair", "wide", "hat", "hero"];

    /// <summary>A new description of a character with five parts.</summary>
    public static ActorResData Look
    {
        get
        {
            var look = new ActorResData { ActorBone = "hero", AnimContr = "hero" };
            foreach (var (slot, key) in Parts.Index())
                look.AddData((EActorElementType)slot, key, null, 1);
            return look;
        }
    }

    /// <summary>Updates the client's managers in each frame, as the launcher does.</summary>
    public static void DriveManagers()
    {
        new SceneObject("Managers").Add<ManagerDriver>();
        Bridge_AOT.RemoveActorFxFunc = static _ => { };
    }

    private sealed class ManagerDriver : StageBehaviour
    {
        protected override void OnFrame() => MgrBase.UpdateAll(Time.Delta);
    }
}
