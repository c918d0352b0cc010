namespace QUONNetwork;

/// <summary>A lock-free ring buffer for one producer and one consumer thread. Its capacity is <c>size</c> - 1.</summary>
public class SafeQueue(int size)
{
    private readonly BitMemStream?[] slots = new BitMemStream?[size];
    private volatile int head;
    private volatile int tail;

    public bool HasIdle => Count < slots.Length - 1;

    public int Count
    {
        get
        {
            int count = tail - head;
            return count < 0 ? count + slots.Length : count;
        }
    }

    /// <summary>Returns false when the queue is full.</summary>
    public bool Push(BitMemStream obj)
    {
        if (!HasIdle)
            return false;
        slots[tail] = obj;
        // Advance only after the write: this publishes the slot to the consumer.
        tail = After(tail);
        return true;
    }

    /// <summary>Returns false when the queue is empty.</summary>
    public bool Pop([NotNullWhen(true)] out BitMemStream? obj)
    {
        obj = null;
        if (head == tail)
            return false;
        obj = slots[head]!;
        slots[head] = null;
        head = After(head);
        return true;
    }

    /// <summary>Removes all messages in order; false and null when the queue is empty.</summary>
    public bool PopAll([NotNullWhen(true)] out BitMemStream[]? objs)
    {
        int count = Count;
        objs = count == 0 ? null : new BitMemStream[count];
        for (int i = 0; i < count; i++)
        {
            Pop(out BitMemStream? next);
            objs![i] = next!;
        }

        return objs != null;
    }

    private int After(int slot) => slot + 1 == slots.Length ? 0 : slot + 1;
}
