namespace GAS.General;

/// <summary>
/// A value chosen from keyed entries: the highest priority wins, and the default entry applies unless another outranks it. Thread-safe;
/// listeners are invoked under the lock.
/// </summary>
public sealed class PriorityValue<T> : IDisposable
{
    private const string DefaultEntryKey = "@default";

    // Sorted by descending priority; equal priorities stay in insertion order.
    private readonly List<Data> entries = [];
    private readonly Lock gate = new();
    private Data defaultEntry, current;

    public PriorityValue() : this(default!) { }

    public PriorityValue(T defaultValue) : this(int.MinValue, defaultValue) { }

    public PriorityValue(int defaultPriority, T defaultValue)
    {
        defaultEntry = new Data(DefaultEntryKey, defaultPriority, defaultValue);
        current = defaultEntry;
    }

    private event Action<T, T>? OnPostValueChanged;

    public string CurrentKey => Read().Key;
    public int CurrentPriority => Read().Priority;
    public T CurrentValue => Read().Value;

    public string DefaultKey => DefaultEntryKey;
    public int DefaultPriority => ReadDefault().Priority;
    public T DefaultValue => ReadDefault().Value;

    /// <summary>Adds an entry and returns the resulting current value. Throws if the key is blank or already exists.</summary>
    public T Add(string key, int priority, T value)
    {
        lock (gate)
        {
            ThrowIfBlank(key);
            if (IndexOf(key) >= 0)
                throw new ArgumentException($"Key {key} already exists.");
            Insert(new Data(key, priority, value));
            return Select();
        }
    }

    /// <summary>
    /// Adds or replaces an entry and returns the resulting current value. An entry whose priority is unchanged keeps its position among ties.
    /// </summary>
    public T AddOrSet(string key, int priority, T value)
    {
        lock (gate)
        {
            ThrowIfBlank(key);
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

    /// <summary>Adds a listener that receives the old and the new value.</summary>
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

    /// <summary>Removes all entries and listeners without invoking them. The object remains usable.</summary>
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

    private static void ThrowIfBlank(string key)
    {
        // Blank keys throw the same exception as null.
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
            Callbacks.Run(ref OnPostValueChanged, (old, chosen), static (listener, change) => listener(change.old, change.chosen));
        return current.Value;
    }

    /// <summary>One entry of a <see cref="PriorityValue{T}"/>.</summary>
    public record Data(string Key, int Priority, T Value);
}
