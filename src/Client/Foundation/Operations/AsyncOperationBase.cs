using System.Collections;
using Engine.Application;

namespace QUON.Common;

/// <summary>
/// Work done in steps, one per frame, until it succeeds or fails. A routine or an <c>await</c> can wait for it.
/// The client's own operations derive from this class, those of the game from <see cref="GameAsyncOperation"/>.
/// </summary>
public abstract class AsyncOperationBase : IEnumerator, IComparable<AsyncOperationBase>
{
    private Action<AsyncOperationBase>? callbacks;
    private int forcedStepsLeft = 1000;
    private TaskCompletionSource? completion;

    /// <summary>The object on which operations start routines.</summary>
    public static OperationSystemAgent OperationSystemAgent => OperationSystemAgent.Instance!;

    /// <summary>The group by which it can be aborted.</summary>
    public string? TagName { get; private set; }

    /// <summary>Greater ones run earlier in the frame.</summary>
    public uint Priority { get; set; }

    public EOperationStatus Status { get; protected set; }

    public string Error { get; protected set; } = "";

    /// <summary>From 0 to 1.</summary>
    public float Progress { get; protected set; }

    public bool IsDone => Status is EOperationStatus.Succeed or EOperationStatus.Failed;

    /// <summary>Called once at the end; whoever comes after it is called at once.</summary>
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

    /// <summary>Ends with the operation, also when that fails: look at <see cref="Status"/>.</summary>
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

    /// <summary>Somebody waits on the spot.</summary>
    internal bool IsWaitForAsyncComplete { get; set; }

    /// <summary>The runner is through with it.</summary>
    internal bool IsFinish { get; private set; }

    /// <summary>Starts at once; the steps follow from the next update of the runner on.</summary>
    public AsyncOperationBase AutoStart(string? tagName = null)
    {
        if (string.IsNullOrEmpty(tagName))
            OperationSystem.StartOperation(this);
        else
            OperationSystem.StartOperation(tagName, this);
        return this;
    }

    /// <summary>Ends the operation within the call, if it can do that.</summary>
    public void WaitForAsyncComplete()
    {
        if (IsDone)
            return;
        IsWaitForAsyncComplete = true;
        InternalWaitForAsyncComplete();
    }

    /// <summary>Puts greater priorities first.</summary>
    public int CompareTo(AsyncOperationBase? other) => other == null ? -1 : other.Priority.CompareTo(Priority);

    bool IEnumerator.MoveNext() => !IsDone;

    void IEnumerator.Reset() { }

    /// <summary>One step for whoever waits on the spot; tells whether it was the last. After 1000 in vain the operation fails.</summary>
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
        try
        {
            callbacks?.Invoke(this);
        }
        finally
        {
            // Whoever awaits the operation goes on even when a callback fails.
            completion?.TrySetResult();
        }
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
