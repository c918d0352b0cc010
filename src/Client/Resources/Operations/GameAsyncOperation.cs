namespace BrennAsset;

/// <summary>Base of the game's own operations on the asset packages.</summary>
public abstract class GameAsyncOperation : AsyncOperationBase
{
    /// <summary>Whether the frame's time for operations is used up: a long step may end early.</summary>
    protected bool IsBusy => OperationSystem.IsBusy;

    protected abstract void OnStart();

    protected abstract void OnUpdate();

    internal override void Start() => OnStart();

    internal override void Update() => OnUpdate();
}
