using Engine.Scene;

namespace QUON.Common;

/// <summary>Moves the operations on in every frame, and runs their routines.</summary>
public class OperationSystemAgent : StageBehaviour
{
    public static OperationSystemAgent? Instance { get; private set; }

    public static void Create()
    {
        var holder = new SceneObject("[OperationSystemAgent]");
        Instance = holder.Add<OperationSystemAgent>();
        holder.KeepAcrossScenes();
    }

    protected override void OnStarted() => OperationSystem.Initialize(this);

    protected override void OnFrame() => OperationSystem.Update();

    protected override void OnDestroyed() => OperationSystem.DestroyAll();
}
