using System.Collections.ObjectModel;

namespace QUON.GameUtil.Collections;

/// <summary>A priority queue ordered by the values themselves, smallest first. A new value displaces an equal head.</summary>
public class KVPriorityQueue<K, V> where V : class
{
    private readonly Heap<K, V, V> heap;

    public KVPriorityQueue() => heap = new Heap<K, V, V>(IsHigher, RaiseHeadChangedEvent);

    /// <summary>Raised when another value becomes the head, or the queue becomes empty.</summary>
    public event EventHandler<KVPriorityQueueHeadChangedEventArgs<V>>? FirstElementChanged;

    public int Count => heap.Count;

    /// <summary>A snapshot of the keys in heap order, not sorted.</summary>
    public ReadOnlyCollection<K> Keys => heap.Keys;

    /// <summary>A snapshot of the values in heap order, not sorted.</summary>
    public ReadOnlyCollection<V> Values => heap.Values;

    public int Enqueue(K key, V value)
    {
        heap.Enqueue(key, value, value);
        return 0;
    }

    public V? Dequeue() => heap.Dequeue();

    public V? Peek() => heap.Head;

    /// <summary>Removes the first entry with that key and returns its value; null when there is none.</summary>
    public V? Remove(K key) => heap.Remove(key);

    /// <summary>Empties the queue without raising <see cref="FirstElementChanged"/>.</summary>
    public int Clear()
    {
        heap.Clear();
        return 0;
    }

    /// <summary>True when <paramref name="p1"/> comes before or equals <paramref name="p2"/>. Override it for another order.</summary>
    protected virtual bool IsHigher(V p1, V p2) => Comparer<V>.Default.Compare(p1, p2) <= 0;

    private void RaiseHeadChangedEvent(V? oldHead, V? newHead)
    {
        if (!ReferenceEquals(oldHead, newHead))
            FirstElementChanged?.Invoke(this, new KVPriorityQueueHeadChangedEventArgs<V>(oldHead, newHead));
    }
}
