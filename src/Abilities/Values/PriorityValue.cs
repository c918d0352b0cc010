namespace GAS.General;

/// <summary>
/// One value among several claimants: the entry of the highest priority supplies it, the default one as long as none outranks it.
/// Any thread may use it; listeners run under its lock.
/// </summary>
public sealed class PriorityValue<T> : IDisposable
{
    private const string DefaultEntryKey = "@default";

    // By descending priority, among equals the earlier one first.
    private readonly List<Data> entries = [];
    private readonly Lock gate = new();
    private Data defaultEntry, current;

    public PriorityValue() : this(default!) { }

    public PriorityValue(T defaultValue) : this(int.MinValue, defaultValue) { }

    public PriorityValue(int defaultPriority, T defaultValue) => current = defaultEntry = new Data(DefaultEntryKey, defaultPriority, defaultValue);

    private event Action<T, T>? OnPostValueChanged;

    public string CurrentKey => Read().Key;
    public int CurrentPriority => Read().Priority;
    public T CurrentValue => Read().Value;

    public string DefaultKey => DefaultEntryKey;
    public int DefaultPriority => ReadDefault().Priority;
    public T DefaultValue => ReadDefault().Value;

    /// <summary>A new claim; its key must be free.</summary>
    public T Add(string key, int priority, T value)
    {
        lock (gate)
        {
            DemandKey(key);
            if (IndexOf(key) >= 0)
                throw new ArgumentException($"Key {key} already exists.");
            Insert(new Data(key, priority, value));
            return Select();
        }
    }

    /// <summary>A new claim or another value for an old one, which keeps its rank among equals when its priority stays.</summary>
    public T AddOrSet(string key, int priority, T value)
    {
        lock (gate)
        {
            DemandKey(key);
            var entry = new Data(key, priority, value);
            int index = IndexOf(key);
            if (index >= 0 && entries[index].Priority == priority)
            {
                entries[index] = entry;
            }
            else
            {
                if (index >= 0)
                    entries.RemoveAt(index);
                Insert(entry);
            }

            return Select();
        }
    }

    public T Remove(string key)
    {
        lock (gate)
        {
            int index = IndexOf(key);
            if (index < 0)
                return current.Value;
            entries.RemoveAt(index);
            return Select();
        }
    }

    public T RemoveAll()
    {
        lock (gate)
        {
            if (entries.Count == 0)
                return current.Value;
            entries.Clear();
            return Select();
        }
    }

    public T SetDefault(int priority, T value)
    {
        lock (gate)
        {
            if (defaultEntry.Priority == priority && Same(defaultEntry.Value, value))
                return current.Value;
            defaultEntry = new Data(DefaultEntryKey, priority, value);
            return Select();
        }
    }

    public T SetDefaultPriority(int priority)
    {
        lock (gate)
            return SetDefault(priority, defaultEntry.Value);
    }

    public T SetDefaultValue(T value)
    {
        lock (gate)
            return SetDefault(defaultEntry.Priority, value);
    }

    /// <summary>The listener gets the old and the new value.</summary>
    public void RegisterPostValueChanged(Action<T, T> listener)
    {
        lock (gate)
            OnPostValueChanged += listener;
    }

    public void UnregisterPostValueChanged(Action<T, T> listener)
    {
        lock (gate)
            OnPostValueChanged -= listener;
    }

    /// <summary>Back to the default entry, silently; it can be used again.</summary>
    public void Dispose()
    {
        lock (gate)
        {
            current = defaultEntry;
            entries.Clear();
            OnPostValueChanged = null;
        }
    }

    private static bool Same(T a, T b) => EqualityComparer<T>.Default.Equals(a, b);

    private static void DemandKey(string key)
    {
        // Blank keys are missing ones as well, by the same error.
        if (string.IsNullOrWhiteSpace(key))
            throw new ArgumentNullException(nameof(key));
    }

    private Data Read()
    {
        lock (gate)
            return current;
    }

    private Data ReadDefault()
    {
        lock (gate)
            return defaultEntry;
    }

    private int IndexOf(string key) => entries.FindIndex(entry => entry.Key == key);

    private void Insert(Data entry)
    {
        int index = entries.FindIndex(other => other.Priority < entry.Priority);
        entries.Insert(index < 0 ? entries.Count : index, entry);
    }

    private T Select()
    {
        T old = current.Value;
        current = entries.Count > 0 && entries[0].Priority > defaultEntry.Priority ? entries[0] : defaultEntry;
        T chosen = current.Value;
        if (!Same(old, chosen))
            OnPostValueChanged?.Invoke(old, chosen);
        return current.Value;
    }

    /// <summary>A claimant's entry.</summary>
    public record Data(string Key, int Priority, T Value);
}
