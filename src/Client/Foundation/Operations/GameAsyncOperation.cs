namespace QUON.Common;

/// <summary>Base of the game's own operations.</summary>
public abstract class GameAsyncOperation : AsyncOperationBase
{
    /// <summary>Whether the frame's time for operations is used up: a long step may end early.</summary>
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
