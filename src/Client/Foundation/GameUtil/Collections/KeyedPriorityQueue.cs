using System.Collections.ObjectModel;

namespace QUON.GameUtil.Collections;

/// <summary>A priority queue, smallest priority first. A new value displaces a head of equal priority.</summary>
public class KeyedPriorityQueue<K, V, P> where V : class
{
    private readonly Heap<K, V, P> heap;

    public KeyedPriorityQueue() => heap = new Heap<K, V, P>(IsHigher, RaiseHeadChangedEvent);

    /// <summary>Raised when another value becomes the head, or the queue becomes empty.</summary>
    public event EventHandler<KeyedPriorityQueueHeadChangedEventArgs<V>>? FirstElementChanged;

    public int Count => heap.Count;

    /// <summary>A snapshot of the keys in heap order, not sorted.</summary>
    public ReadOnlyCollection<K> Keys => heap.Keys;

    /// <summary>A snapshot of the values in heap order, not sorted.</summary>
    public ReadOnlyCollection<V> Values => heap.Values;

    public int Enqueue(K key, V value, P priority)
    {
        heap.Enqueue(key, value, priority);
        return 0;
    }

    public V? Dequeue() => heap.Dequeue();

    public V? Peek() => heap.Head;

    /// <summary>Removes the first entry with that key and returns its value; null when there is none.</summary>
    public V? Remove(K key) => heap.Remove(key);

    /// <summary>Finds a matching value of the given priority or a higher one; not necessarily the highest such value.</summary>
    public V? FindByPriority(P priority, Predicate<V> match) => heap.Find(priority, match);

    /// <summary>Empties the queue without raising <see cref="FirstElementChanged"/>.</summary>
    public int Clear()
    {
        heap.Clear();
        return 0;
    }

    /// <summary>True when <paramref name="p1"/> comes before or equals <paramref name="p2"/>. Override it for another order.</summary>
    protected virtual bool IsHigher(P p1, P p2) => Comparer<P>.Default.Compare(p1, p2) <= 0;

    private void RaiseHeadChangedEvent(V? oldHead, V? newHead)
    {
        if (!ReferenceEquals(oldHead, newHead))
            FirstElementChanged?.Invoke(this, new KeyedPriorityQueueHeadChangedEventArgs<V>(oldHead, newHead));
    }
}
