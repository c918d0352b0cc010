using Engine.Application;

namespace Plugins.ORVKCommonDataSDK;

/// <summary>A manager of which one instance lives at a time, made and registered at its first use.</summary>
/// <typeparam name="T">The manager itself.</typeparam>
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

    /// <summary>Set once it is destroyed: what it still has on the way has no effect.</summary>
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

    /// <summary>Ends this instance; the next use makes another.</summary>
    public void SetDrity()
    {
        if (dirty)
            return;
        dirty = true;
        current = null;
    }
}
