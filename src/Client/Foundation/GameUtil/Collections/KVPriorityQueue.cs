using System.Collections.ObjectModel;

namespace QUON.GameUtil.Collections;

/// <summary>A queue whose values are their own priorities: the smallest comes first, of equal ones the newest.</summary>
public class KVPriorityQueue<K, V> where V : class
{
    private readonly Heap<K, V, V> heap;

    public KVPriorityQueue() => heap = new Heap<K, V, V>(IsHigher, RaiseHeadChangedEvent);

    /// <summary>Another value came to the head, or the queue became empty.</summary>
    public event EventHandler<KVPriorityQueueHeadChangedEventArgs<V>>? FirstElementChanged;

    public int Count => heap.Count;

    /// <summary>The keys as they stand in the heap, not sorted.</summary>
    public ReadOnlyCollection<K> Keys => heap.Keys;

    /// <summary>The values as they stand in the heap, not sorted.</summary>
    public ReadOnlyCollection<V> Values => heap.Values;

    public int Enqueue(K key, V value)
    {
        heap.Enqueue(key, value, value);
        return 0;
    }

    public V? Dequeue() => heap.Dequeue();

    public V? Peek() => heap.Head;

    /// <summary>Removes the first entry with that key and gives its value.</summary>
    public V? Remove(K key) => heap.Remove(key);

    /// <summary>Empties the queue without an event.</summary>
    public int Clear()
    {
        heap.Clear();
        return 0;
    }

    /// <summary>Whether the first must stand above the second; true for equals. Override it for another order.</summary>
    protected virtual bool IsHigher(V p1, V p2) => Comparer<V>.Default.Compare(p1, p2) <= 0;

    private void RaiseHeadChangedEvent(V? oldHead, V? newHead)
    {
        if (!ReferenceEquals(oldHead, newHead))
            FirstElementChanged?.Invoke(this, new KVPriorityQueueHeadChangedEventArgs<V>(oldHead, newHead));
    }
}
