using Engine.Application;

namespace Plugins.ORVKStageMailSDK;

/// <summary>Dispatches named events to listeners in registration order. Main thread only.</summary>
public sealed class CustomEventManager
{
    private static CustomEventManager? instance;

    private readonly Dictionary<string, List<IEventHandler>> dicHandler = [];

    static CustomEventManager() => App.Ended += static () => instance = null;

    private CustomEventManager()
    {
    }

    public static CustomEventManager GetInstance() => instance ??= new CustomEventManager();

    /// <summary>Adds a listener unless it already listens to this name. It stays registered until it is removed.</summary>
    public void AddEventListener(string type, IEventHandler listher)
    {
        if (!dicHandler.TryGetValue(type, out List<IEventHandler>? listeners))
            dicHandler[type] = listeners = [];
        if (!listeners.Contains(listher))
            listeners.Add(listher);
    }

    /// <summary>Removes all listeners of one name.</summary>
    public void RemoveEventListener(string type)
    {
        // Clearing the list also ends a dispatch in progress.
        if (dicHandler.Remove(type, out List<IEventHandler>? listeners))
            listeners.Clear();
    }

    /// <summary>Removes one listener from all names.</summary>
    public void RemoveEventListener(IEventHandler listener)
    {
        foreach (List<IEventHandler> listeners in dicHandler.Values)
            listeners.Remove(listener);
    }

    public void ClearEventListener()
    {
        ORVKMailSDKLog.Log("清空对所有所有所有事件的监听");
        foreach (List<IEventHandler> listeners in dicHandler.Values)
            listeners.Clear();
        dicHandler.Clear();
    }

    /// <summary>
    /// Invokes the listeners synchronously, each once, including those that are added meanwhile. The first exception reaches the caller
    /// after the last listener; further ones are logged.
    /// </summary>
    public void DispachEvent(string type, object? data)
    {
        if (!dicHandler.TryGetValue(type, out List<IEventHandler>? listeners))
        {
            ORVKMailSDKLog.LogWarning($"Did not add any IEventHandler of {type} in EventManager!");
            return;
        }

        FirstError error = default;
        var called = new List<IEventHandler>();
        while (listeners.Find(listener => !called.Contains(listener)) is { } next)
        {
            called.Add(next);
            error.Run(static call => call.next.OnEvent(call.type, call.data), (next, type, data));
        }

        error.Throw();
    }
}
