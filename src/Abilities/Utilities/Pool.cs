using System.Collections.Concurrent;

namespace GAS.General;

/// <summary>A thread-safe pool for objects of one type.</summary>
public sealed class Pool(Type objectType, int maxCapacity)
{
    private readonly ConcurrentQueue<object> items = new();
    private object? fastItem;
    private int count;

    public Type ObjectType { get; } = objectType;

    /// <summary>The capacity of the queue. The pool holds one more object in a fast slot.</summary>
    public int MaxCapacity { get; } = maxCapacity;

    public int NumItems => Volatile.Read(ref count);

    public object Get()
    {
        object? item = fastItem;
        if (item != null && Interlocked.CompareExchange(ref fastItem, null, item) == item)
            return item;
        if (items.TryDequeue(out item))
        {
            Interlocked.Decrement(ref count);
            return item;
        }

        return Activator.CreateInstance(ObjectType)!;
    }

    public void Return(object obj)
    {
        if (fastItem == null && Interlocked.CompareExchange(ref fastItem, obj, null) == null)
            return;
        if (Interlocked.Increment(ref count) > MaxCapacity)
            Interlocked.Decrement(ref count);
        else
            items.Enqueue(obj);
    }
}
