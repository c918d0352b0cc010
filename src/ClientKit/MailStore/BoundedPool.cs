namespace Plugins.ORVKStageMailSDK;

/// <summary>Lends out at most <paramref name="capacity"/> objects at a time; further borrowers wait. Thread-safe.</summary>
internal sealed class BoundedPool<T>(int capacity, Func<T> create, Action<T> close) where T : class
{
    private readonly Queue<T> idle = new();
    private int lent;
    private bool isClosed;

    /// <summary>Creates all objects now instead of on demand.</summary>
    public void Fill()
    {
        lock (idle)
        {
            while (idle.Count + lent < capacity)
                idle.Enqueue(create());
        }
    }

    /// <summary>Waits for a free object. Null once the pool is closed, also for those already waiting.</summary>
    public T? Take()
    {
        lock (idle)
        {
            while (!isClosed && lent == capacity)
                Monitor.Wait(idle);
            if (isClosed)
                return null;
            T item = idle.Count > 0 ? idle.Dequeue() : create();
            lent++;
            return item;
        }
    }

    /// <summary>An object that comes back after <see cref="Close"/> is closed.</summary>
    public void Return(T item)
    {
        lock (idle)
        {
            lent--;
            if (!isClosed)
            {
                idle.Enqueue(item);
                Monitor.Pulse(idle);
                return;
            }
        }

        close(item);
    }

    public void Close()
    {
        T[] items;
        lock (idle)
        {
            isClosed = true;
            items = [.. idle];
            idle.Clear();
            Monitor.PulseAll(idle);
        }

        Array.ForEach(items, close);
    }
}
