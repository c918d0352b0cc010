namespace QUON.Common.ClientEvent;

/// <summary>The argument of an event handler. It is pooled: don't keep it after the handler returns.</summary>
public class ClientEvent
{
    private object?[]? parameters;

    /// <summary>-1 while the event is in the pool.</summary>
    public int eventId { get; private set; } = -1;

    /// <summary>The seconds left until the event is due.</summary>
    internal float timelock { get; set; }

    /// <summary>The parameter at an index, or default when it is missing or of another type.</summary>
    public T? GetParameter<T>(int index)
    {
        GetParameter(index, out T? value);
        return value;
    }

    /// <summary>Returns false when the parameter is missing or of another type. A null parameter matches every type.</summary>
    public bool GetParameter<T>(int index, out T? value)
    {
        value = default;
        if (parameters == null || index < 0 || index >= parameters.Length)
            return false;
        if (parameters[index] is T found)
            value = found;
        else if (parameters[index] != null)
            return false;
        return true;
    }

    internal void SetEvent(int eventId, float timeLock, object?[]? arms)
    {
        this.eventId = eventId;
        timelock = timeLock;
        parameters = arms;
    }

    internal void SetEvent(int eventId, float timeLock = 0) => SetEvent(eventId, timeLock, null);

    internal void Reset() => SetEvent(-1);
}
