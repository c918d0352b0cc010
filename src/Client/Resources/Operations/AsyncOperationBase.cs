using System.Collections;

namespace BrennAsset;

/// <summary>Work of the asset packages that takes several frames. A routine or an <c>await</c> can wait for it.</summary>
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
