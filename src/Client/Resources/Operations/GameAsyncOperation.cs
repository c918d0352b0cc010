namespace BrennAsset;

/// <summary>Base of the game's own operations on the asset packages.</summary>
public abstract class GameAsyncOperation : AsyncOperationBase
{
    /// <summary>True once the frame's time slice is used up; a long update should then return and continue in the next frame.</summary>
    protected bool IsBusy => OperationSystem.IsBusy;

    protected abstract void OnStart();

    protected abstract void OnUpdate();

    internal override void Start() => OnStart();

    internal override void Update() => OnUpdate();
}
