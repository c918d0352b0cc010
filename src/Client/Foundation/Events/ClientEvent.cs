namespace QUON.Common.ClientEvent;

/// <summary>What a handler is told. It is used again: don't keep it after the call.</summary>
public class ClientEvent
{
    private object?[]? parameters;

    /// <summary>-1 while the record is free.</summary>
    public int eventId { get; private set; } = -1;

    /// <summary>The seconds left until the event is due.</summary>
    internal float timelock { get; set; }

    /// <summary>A parameter, or the default value when there is none of that type.</summary>
    public T? GetParameter<T>(int index)
    {
        GetParameter(index, out T? value);
        return value;
    }

    /// <summary>Whether there is a parameter of that type; null fits every type.</summary>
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
