/*
 * Connects the engine's frame loop to OperationSystem, which creates this component when the first
 * operation starts. The component registers itself there, then updates the operations every frame,
 * and drops them all when it is destroyed.
 */
using Engine.Application;
using Engine.Scene;

namespace QUON.Common;

/// <summary>Drives <see cref="OperationSystem"/> every frame and hosts the operations' coroutines.</summary>
public class OperationSystemAgent : StageBehaviour
{
    static OperationSystemAgent() => App.Ended += static () => Instance = null;

    public static OperationSystemAgent? Instance { get; private set; }

    public static void Create()
    {
        var holder = new SceneObject("[OperationSystemAgent]");
        // Set at once, so that another start before the first frame finds this agent.
        Instance = holder.Add<OperationSystemAgent>();
        holder.KeepAcrossScenes();
    }

    protected override void OnStarted() => OperationSystem.Initialize(this);

    protected override void OnFrame() => OperationSystem.Update();

    protected override void OnDestroyed() => OperationSystem.DestroyAll();
}
