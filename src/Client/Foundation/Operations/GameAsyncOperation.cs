namespace QUON.Common;

/// <summary>Base of the game's own operations.</summary>
public abstract class GameAsyncOperation : AsyncOperationBase
{
    /// <summary>True when this frame's time budget for operations is used up; a long update should then return early.</summary>
    protected bool IsBusy => OperationSystem.IsBusy;

    protected void Abort() => SetAbort();

    protected abstract void OnStart();

    protected abstract void OnUpdate();

    protected abstract void OnAbort();

    protected virtual void OnWaitForAsyncComplete() { }

    internal override void InternalOnStart() => OnStart();

    internal override void InternalOnUpdate() => OnUpdate();

    internal override void InternalOnAbort() => OnAbort();

    internal override void InternalWaitForAsyncComplete() => OnWaitForAsyncComplete();
}
