namespace GAS.General;

/// <summary>A handle to one entry of a <see cref="PriorityValue{T}"/>, which can be enabled, disabled and modified.</summary>
public sealed class PriorityValueToggle<T>(PriorityValue<T>? priorityValue, string key, int priority, T value) : IDisposable
{
    private PriorityValue<T>.Data entry = new(key, priority, value);
    private bool isEnabled;

    public PriorityValue<T>? PriorityValue { get; } = priorityValue;

    public string Key => entry.Key;

    public int Priority
    {
        get => entry.Priority;
        set
        {
            if (entry.Priority != value)
                Change(entry with { Priority = value });
        }
    }

    public T Value
    {
        get => entry.Value;
        set
        {
            if (!EqualityComparer<T>.Default.Equals(entry.Value, value))
                Change(entry with { Value = value });
        }
    }

    /// <summary>Whether the entry is currently added to the priority value.</summary>
    public bool IsEnabled
    {
        get => isEnabled;
        set
        {
            if (isEnabled == value)
                return;
            isEnabled = value;
            if (value)
                Push();
            else
                PriorityValue?.Remove(Key);
        }
    }

    public void Dispose() => IsEnabled = false;

    private void Change(PriorityValue<T>.Data changed)
    {
        entry = changed;
        if (isEnabled)
            Push();
    }

    private void Push() => PriorityValue?.AddOrSet(entry.Key, entry.Priority, entry.Value);
}
