using Engine.Application;

namespace Plugins.ORVKCommonDataSDK;

/// <summary>Base class of singleton managers. The instance is created and registered on first use, and again after it was destroyed.</summary>
/// <typeparam name="T">The derived class.</typeparam>
public abstract class BaseManager<T> : IManager where T : BaseManager<T>, new()
{
    private static T? current;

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
    protected bool dirty { get; private set; }

    protected bool inited { get; private set; }

    public virtual void Init()
    {
        if (inited)
        {
            CommonDataSDKLog.Error(TAG, "Init error,already inited!");
            return;
        }

        dirty = false;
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
        dirty = true;
        current = null;
    }
}
