using System.Diagnostics.CodeAnalysis;

namespace Plugins.OrvkUtilSDK;

/// <summary>An unbounded, thread-safe FIFO queue.</summary>
public class LinkedBlockingQueue<T>
{
    // Also the lock object: Take needs Monitor.Wait, which System.Threading.Lock doesn't support.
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

    /// <summary>Removes and returns the first item, blocking while the queue is empty.</summary>
    public T Take()
    {
        lock (items)
        {
            while (items.Count == 0)
                Monitor.Wait(items);
            return items.Dequeue();
        }
    }

    /// <summary>Removes and returns the first item, or returns the default value if the queue is empty.</summary>
    [return: MaybeNull]
    public T Poll()
    {
        lock (items)
            return items.TryDequeue(out T? first) ? first : default;
    }

    /// <summary>Returns the first item without removing it, or the default value if the queue is empty.</summary>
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
