using Engine.Application;

namespace Plugins.ORVKCommonDataSDK;

/// <summary>Base class of singleton managers. The instance is created and registered on first use, and again after it was destroyed.</summary>
/// <typeparam name="T">The derived class.</typeparam>
public abstract class BaseManager<T> : IManager where T : BaseManager<T>, new()
{
    private static T? current;

    private CancellationTokenSource ended = new();

    static BaseManager() => App.Ended += static () => current?.Destroy();

    public static T Instance
    {
        get
        {
            if (current == null)
            {
                current = new T();
                Managers.Reisgter(current);
            }

            return current;
        }
    }

    public string TAG => GetType().Name;

    /// <summary>True once this instance is destroyed. Pending asynchronous work checks it and discards its result.</summary>
    protected bool dirty => ended.IsCancellationRequested;

    protected bool inited { get; private set; }

    /// <summary>Cancelled when this instance is destroyed. Pass it to requests, so that the last user's requests don't delay the next user's.</summary>
    protected CancellationToken Ended => ended.Token;

    public virtual void Init()
    {
        if (inited)
        {
            CommonDataSDKLog.Error(TAG, "Init error,already inited!");
            return;
        }

        if (dirty)
            ended = new CancellationTokenSource();
        inited = true;
        OnRegister();
    }

    public virtual void OnRegister()
    {
    }

    public virtual void Destroy()
    {
        inited = false;
        SetDrity();
    }

    public virtual void OnEvent(string? type, object? data)
    {
    }

    /// <summary>Marks this instance as destroyed; the next use of <see cref="Instance"/> creates a new one.</summary>
    public void SetDrity()
    {
        if (dirty)
            return;
        // Asynchronous, so that awaiting code resumes in a later frame, not inside this call.
        ended.CancelAsync().Forget();
        if (current == this)
            current = null;
    }
}
