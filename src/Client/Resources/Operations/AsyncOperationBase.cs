using System.Collections;

namespace BrennAsset;

/// <summary>A package operation that takes several frames. Yield it in a coroutine, or await its <see cref="Task"/>.</summary>
public abstract class AsyncOperationBase : IEnumerator
{
    private Action<AsyncOperationBase>? callbacks;
    private TaskCompletionSource? completion;

    public EOperationStatus Status { get; protected set; }

    public string Error { get; protected set; } = "";

    public GameResSystemCode ErrorCode { get; protected set; }

    /// <summary>From 0 to 1.</summary>
    public float Progress { get; protected set; }

    public bool IsDone => Status is EOperationStatus.Succeed or EOperationStatus.Failed;

    /// <summary>Raised once, on the main thread, on success or failure. A handler that is added later is invoked immediately.</summary>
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

    public void ClearCompletedCallback() => callbacks = null;

    bool IEnumerator.MoveNext() => !IsDone;

    void IEnumerator.Reset() { }

    internal abstract void Start();

    internal abstract void Update();

    internal void Finish()
    {
        Progress = 1;
        foreach (Action<AsyncOperationBase> callback in Delegate.EnumerateInvocationList(callbacks))
        {
            try
            {
                callback(this);
            }
            catch (Exception e)
            {
                BrennLogger.Exception(e);
            }
        }

        completion?.TrySetResult();
    }
}
