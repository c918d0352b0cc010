using System.Collections;
using Engine.Application;

namespace QUON.Common;

/// <summary>
/// An operation that is updated once per frame until it succeeds or fails. Yield it in a coroutine or await its <see cref="Task"/>.
/// The client's own operations derive from this class, those of the game from <see cref="GameAsyncOperation"/>.
/// </summary>
public abstract class AsyncOperationBase : IEnumerator, IComparable<AsyncOperationBase>
{
    private Action<AsyncOperationBase>? callbacks;
    private int forcedStepsLeft = 1000;
    private TaskCompletionSource? completion;

    /// <summary>The component on which operations start coroutines.</summary>
    public static OperationSystemAgent OperationSystemAgent => OperationSystemAgent.Instance!;

    /// <summary>The tag by which <see cref="OperationSystem.ClearOperation"/> aborts the operation.</summary>
    public string? TagName { get; private set; }

    /// <summary>Operations with a higher priority are updated earlier in the frame.</summary>
    public uint Priority { get; set; }

    public EOperationStatus Status { get; protected set; }

    public string Error { get; protected set; } = "";

    /// <summary>From 0 to 1.</summary>
    public float Progress { get; protected set; }

    public bool IsDone => Status is EOperationStatus.Succeed or EOperationStatus.Failed;

    /// <summary>Raised once on the main thread, on success or failure. A handler added after that is invoked immediately.</summary>
    public event Action<AsyncOperationBase> Completed
    {
        add
        {
            if (IsDone)
                value(this);
            else
                callbacks += value;
        }
        remove => callbacks -= value;
    }

    /// <summary>Completes with the operation and never faults: check <see cref="Status"/>.</summary>
    public Task Task
    {
        get
        {
            if (completion == null)
            {
                completion = new TaskCompletionSource();
                if (IsDone)
                    completion.SetResult();
            }

            return completion.Task;
        }
    }

    object? IEnumerator.Current => null;

    /// <summary>True once a caller has blocked in <see cref="WaitForAsyncComplete"/>.</summary>
    internal bool IsWaitForAsyncComplete { get; set; }

    /// <summary>True once <see cref="OperationSystem"/> has processed the completion and may drop the operation.</summary>
    internal bool IsFinish { get; private set; }

    /// <summary>Starts the operation now; it is first updated in the next <see cref="OperationSystem.Update"/>.</summary>
    public AsyncOperationBase AutoStart(string? tagName = null)
    {
        if (string.IsNullOrEmpty(tagName))
            OperationSystem.StartOperation(this);
        else
            OperationSystem.StartOperation(tagName, this);
        return this;
    }

    /// <summary>Completes the operation synchronously, if it supports that.</summary>
    public void WaitForAsyncComplete()
    {
        if (IsDone)
            return;
        IsWaitForAsyncComplete = true;
        InternalWaitForAsyncComplete();
    }

    /// <summary>Sorts higher priorities first.</summary>
    public int CompareTo(AsyncOperationBase? other) => other == null ? -1 : other.Priority.CompareTo(Priority);

    bool IEnumerator.MoveNext() => !IsDone;

    void IEnumerator.Reset() { }

    /// <summary>Runs one update for a synchronous wait and returns <see cref="IsDone"/>. The operation fails after 1000 such updates.</summary>
    protected bool ExecuteWhileDone()
    {
        if (IsDone)
            return true;
        InternalOnUpdate();
        if (--forcedStepsLeft <= 0 && !IsDone)
        {
            Status = EOperationStatus.Failed;
            Error = $"Operation {GetType().Name} failed to wait for async complete !";
            Log.Error(Error);
        }

        return IsDone;
    }

    protected void ClearCompletedCallback() => callbacks = null;

    internal abstract void InternalOnStart();

    internal abstract void InternalOnUpdate();

    internal virtual void InternalOnAbort() { }

    internal virtual void InternalWaitForAsyncComplete() => throw new NotImplementedException(GetType().Name);

    internal void SetTagName(string tagName) => TagName = tagName;

    internal void SetStart()
    {
        Status = EOperationStatus.Processing;
        InternalOnStart();
    }

    internal void SetFinish()
    {
        IsFinish = true;
        Progress = 1;
        callbacks?.Invoke(this);
        completion?.TrySetResult();
    }

    internal void SetAbort()
    {
        if (IsDone)
            return;
        Status = EOperationStatus.Failed;
        Error = "user abort";
        Log.Warning($"Async operaiton {GetType().Name} has been abort !");
        InternalOnAbort();
    }
}
