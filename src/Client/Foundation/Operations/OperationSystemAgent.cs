using Engine.Application;
using Engine.Scene;

namespace QUON.Common;

/// <summary>Moves the operations on in every frame, and runs their routines.</summary>
public class OperationSystemAgent : StageBehaviour
{
    static OperationSystemAgent() => App.Ended += static () => Instance = null;

    public static OperationSystemAgent? Instance { get; private set; }

    private bool IsCurrent => ReferenceEquals(Instance, this);

    public static void Create()
    {
        // One that was destroyed in this frame is still there, and would take the new operations with it at the end.
        if (Instance is not null)
            OperationSystem.DestroyAll();
        var holder = new SceneObject("[OperationSystemAgent]");
        Instance = holder.Add<OperationSystemAgent>();
        holder.KeepAcrossScenes();
    }

    protected override void OnStarted() => OperationSystem.Initialize(this);

    protected override void OnFrame()
    {
        if (!IsCurrent)
            return;
        // The runner may have been told to forget everything, its agent too.
        if (OperationSystem.Agent == null)
            OperationSystem.Initialize(this);
        OperationSystem.Update();
    }

    protected override void OnDestroyed()
    {
        if (!IsCurrent)
            return;
        Instance = null;
        OperationSystem.DestroyAll();
    }
}
