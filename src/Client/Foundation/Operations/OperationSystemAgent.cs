using Engine.Application;
using Engine.Scene;

namespace QUON.Common;

/// <summary>Drives <see cref="OperationSystem"/> every frame and hosts the operations' coroutines.</summary>
public class OperationSystemAgent : StageBehaviour
{
    static OperationSystemAgent() => App.Ended += static () => Instance = null;

    public static OperationSystemAgent? Instance { get; private set; }

    private bool IsCurrent => ReferenceEquals(Instance, this);

    public static void Create()
    {
        // The previous agent was destroyed in this frame. Clean up now, so that its OnDestroyed doesn't drop the new operations.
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
        // DestroyAll also clears the system's reference to this agent.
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
