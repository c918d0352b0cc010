using Engine.Application;
using QUON.Common;

namespace Outpost;

/// <summary>The client's state while somebody plays.</summary>
public sealed class GamePlaying() : FSMState(GameStateId.GamePlaying)
{
    private Canvas? canvas;

    public override void OnEnter()
    {
        Tables.Open();
        Log.Info($"Outpost {GameVersion.GetResVersion()}: {Tables.News}");
        Log.Info("Mana costs: " + string.Join(", ", Tables.Skills.Select(skill => $"{skill.skill_name} {skill.ap_cost}")));
        canvas = MainScreen.Open();
        GameServer.Connect();
        GameSounds.Start();
        LoadingController.Instance?.Close(true);
        if (Settings.Text("Outpost.Tour").Length > 0)
            canvas.SceneObject.Add<Tour>();
    }

    /// <summary>Everything goes: after an update it comes back as that brought it.</summary>
    public override void OnExit()
    {
        if (canvas != null)
            EngineObject.DestroyNow(canvas.SceneObject);
        GameSounds.Stop();
        Library.Release();
    }
}
