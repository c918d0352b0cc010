using System.Diagnostics.CodeAnalysis;

namespace Plugins.OrvkUtilSDK;

/// <summary>A queue without limit, for any number of threads.</summary>
public class LinkedBlockingQueue<T>
{
    // A monitor, not a Lock: Take waits on its condition.
    private readonly Queue<T> items = new();

    public int Count
    {
        get
        {
            lock (items)
                return items.Count;
        }
    }

    /// <summary>Appends an item and wakes one thread that waits in <see cref="Take"/>.</summary>
    public void Offer(T v)
    {
        lock (items)
        {
            items.Enqueue(v);
            Monitor.Pulse(items);
        }
    }

    /// <summary>Removes the first item, waiting for one.</summary>
    public T Take()
    {
        lock (items)
        {
            while (items.Count == 0)
                Monitor.Wait(items);
            return items.Dequeue();
        }
    }

    /// <summary>Removes the first item; the type's empty value when there is none.</summary>
    [return: MaybeNull]
    public T Poll()
    {
        lock (items)
            return items.TryDequeue(out T? first) ? first : default;
    }

    /// <summary>The first item, which stays; the type's empty value when there is none.</summary>
    [return: MaybeNull]
    public T Peek()
    {
        lock (items)
            return items.TryPeek(out T? first) ? first : default;
    }

    public void Clear()
    {
        lock (items)
            items.Clear();
    }
}
