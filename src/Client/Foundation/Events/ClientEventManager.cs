using Engine.Application;

namespace QUON.Common.ClientEvent;

/// <summary>Dispatches events by id, immediately or after a delay. Main thread only; exceptions from handlers are logged.</summary>
public class ClientEventManager : Singleton<ClientEventManager>
{
    private readonly Queue<ClientEvent> free = new();
    private readonly List<ClientEvent> waiting = [];
    private readonly Dictionary<int, List<EventDelegate>> handlersById = [];
    private readonly List<int> queuedInFrame = [];
    // One entry per dispatch in progress; nested dispatches can list an id twice.
    private readonly List<int> running = [];
    private readonly List<(int Id, EventDelegate Handler)> removals = [];

    public delegate void EventDelegate(ClientEvent eve);

    /// <summary>Raises an event without parameters. It is dropped while its id is being dispatched or was already queued in this frame.</summary>
    public void PushEvent(int eventId, bool isImmediately = true, float timeLock = 0)
    {
        if (queuedInFrame.Contains(eventId) || running.Contains(eventId))
            return;
        Push(eventId, isImmediately, timeLock, null);
        if (!isImmediately)
            queuedInFrame.Add(eventId);
    }

    /// <summary>Raises an event with parameters, now or after <paramref name="timeLock"/> seconds. It is never dropped as a duplicate.</summary>
    public void PushEvent(int eventId, bool isImmediately, float timeLock, params object?[]? arms) =>
        Push(eventId, isImmediately, timeLock, arms);

    /// <summary>Adds a handler. One added while its id is being dispatched is also called by that dispatch.</summary>
    public void RegisterEvent(int eventId, EventDelegate? fun)
    {
        if (fun == null)
            return;
        removals.RemoveAll(removal => removal.Id == eventId && removal.Handler == fun);
        List<EventDelegate> handlers = HandlersOf(eventId);
        if (!handlers.Contains(fun))
            handlers.Add(fun);
    }

    /// <summary>Removes a handler. While its id is being dispatched, the removal is deferred until the dispatch ends.</summary>
    public void UnRegisterEvent(int eventId, EventDelegate? fun, bool check = true)
    {
        if (fun == null || !HandlersOf(eventId).Contains(fun))
            return;
        if (running.Contains(eventId))
            removals.Add((eventId, fun));
        else
            HandlersOf(eventId).Remove(fun);
    }

    /// <summary>Removes all handlers of an id immediately, even during its dispatch.</summary>
    public void UnRegisterAllFun(int eventId) => HandlersOf(eventId).Clear();

    /// <summary>Dispatches the queued events that are due. Uses <see cref="Time.Delta"/> and ignores the argument.</summary>
    public override void OnUpdate(float deltaTime)
    {
        queuedInFrame.Clear();
        float passed = Time.Delta;
        for (int i = 0; i < waiting.Count;)
        {
            ClientEvent eve = waiting[i];
            eve.timelock -= passed;
            if (eve.timelock > 0)
            {
                i++;
                continue;
            }

            waiting.RemoveAt(i);
            Dispatch(eve);
        }
    }

    private void Push(int eventId, bool isImmediately, float timeLock, object?[]? arms)
    {
        if (!free.TryDequeue(out ClientEvent? eve))
            eve = new ClientEvent();
        eve.SetEvent(eventId, timeLock, arms);
        if (isImmediately)
            Dispatch(eve);
        else
            waiting.Add(eve);
    }

    private void Dispatch(ClientEvent eve)
    {
        int id = eve.eventId;
        List<EventDelegate> handlers = HandlersOf(id);
        running.Add(id);
        for (int i = 0; i < handlers.Count; i++)
        {
            EventDelegate handler = handlers[i];
            try
            {
                handler(eve);
            }
            catch (Exception e)
            {
                LeveledLog.Error($"{id} --- {handler.Target} --- {handler.Method?.Name ?? "NULL"} --- {e}");
            }
        }

        running.RemoveAt(running.Count - 1);
        // Keep the removals deferred while an outer dispatch of the same id is iterating over the list.
        if (removals.Count > 0 && !running.Contains(id))
            Remove(id, handlers);
        eve.Reset();
        free.Enqueue(eve);
    }

    private void Remove(int id, List<EventDelegate> handlers)
    {
        for (int i = removals.Count - 1; i >= 0; i--)
        {
            if (removals[i].Id != id)
                continue;
            handlers.Remove(removals[i].Handler);
            removals.RemoveAt(i);
        }
    }

    private List<EventDelegate> HandlersOf(int eventId)
    {
        if (!handlersById.TryGetValue(eventId, out List<EventDelegate>? handlers))
            handlersById.Add(eventId, handlers = []);
        return handlers;
    }
}
