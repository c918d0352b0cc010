namespace Engine.Application;

/// <summary>
/// Listeners that may add, remove or clear listeners, or start the next round, while they are being called. Each round calls those who were registered
/// when it began, less those removed meanwhile. Exceptions are logged. Calls allocate nothing.
/// </summary>
/// <typeparam name="T">A delegate or an interface.</typeparam>
public sealed class CallbackList<T> where T : class
{
    private readonly List<Entry> entries = []; // ordered by number
    private long lastNumber;
    private int lastRound;

    /// <summary>Listeners that wait for the next round. Those that <see cref="RunOnce"/> is still calling don't count.</summary>
    public int Count
    {
        get
        {
            int count = 0;
            foreach (Entry entry in entries)
            {
                count += entry.Round == 0 ? 1 : 0;
            }

            return count;
        }
    }

    public bool Contains(T listener) => entries.Exists(entry => entry.Round == 0 && entry.Listener.Equals(listener));

    public void Add(T listener)
    {
        ArgumentNullException.ThrowIfNull(listener);
        entries.Add(new Entry(listener, ++lastNumber, Round: 0));
    }

    /// <summary>Removes the listener's last registration, also from a round in progress. False if there is none.</summary>
    public bool Remove(T? listener)
    {
        int index = entries.FindLastIndex(entry => entry.Listener.Equals(listener));
        if (index >= 0)
        {
            entries.RemoveAt(index);
        }

        return index >= 0;
    }

    /// <summary>Removes all listeners. A round in progress ends with the current call.</summary>
    public void Clear() => entries.Clear();

    /// <summary>Passes each listener to <paramref name="invoke"/>, with <paramref name="state"/>. They stay registered.</summary>
    public void Run<TState>(TState state, Action<T, TState> invoke)
    {
        long end = lastNumber, called = 0;
        for (int index = 0; ;)
        {
            // The last call may have removed entries before this one.
            index = Math.Min(index, entries.Count);
            while (index > 0 && entries[index - 1].Number > called)
            {
                index--;
            }

            if (index == entries.Count || entries[index].Number > end)
            {
                return;
            }

            Entry entry = entries[index++];
            called = entry.Number;
            Callbacks.Guard(entry.Listener, state, invoke);
        }
    }

    /// <summary>Like <see cref="Run"/>, for one-time listeners: each is removed before its call, so that it can register again.</summary>
    public void RunOnce<TState>(TState state, Action<T, TState> invoke)
    {
        // The mark keeps a nested round from calling those of this one.
        int round = ++lastRound;
        for (int index = 0; index < entries.Count; index++)
        {
            if (entries[index].Round == 0)
            {
                entries[index] = entries[index] with { Round = round };
            }
        }

        for (int index; (index = IndexOf(round)) >= 0;)
        {
            T listener = entries[index].Listener;
            entries.RemoveAt(index);
            Callbacks.Guard(listener, state, invoke);
        }
    }

    private int IndexOf(int round)
    {
        for (int index = 0; index < entries.Count; index++)
        {
            if (entries[index].Round == round)
            {
                return index;
            }
        }

        return -1;
    }

    private readonly record struct Entry(T Listener, long Number, int Round);
}
