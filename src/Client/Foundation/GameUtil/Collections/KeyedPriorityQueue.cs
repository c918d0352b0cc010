using System.Collections.ObjectModel;

namespace QUON.GameUtil.Collections;

/// <summary>A queue of values with priorities: the smallest comes first, of equal ones the newest.</summary>
public class KeyedPriorityQueue<K, V, P> where V : class
{
    private readonly Heap<K, V, P> heap;

    public KeyedPriorityQueue() => heap = new Heap<K, V, P>(IsHigher, RaiseHeadChangedEvent);

    /// <summary>Another value came to the head, or the queue became empty.</summary>
    public event EventHandler<KeyedPriorityQueueHeadChangedEventArgs<V>>? FirstElementChanged;

    public int Count => heap.Count;

    /// <summary>The keys as they stand in the heap, not sorted.</summary>
    public ReadOnlyCollection<K> Keys => heap.Keys;

    /// <summary>The values as they stand in the heap, not sorted.</summary>
    public ReadOnlyCollection<V> Values => heap.Values;

    public int Enqueue(K key, V value, P priority)
    {
        heap.Enqueue(key, value, priority);
        return 0;
    }

    public V? Dequeue() => heap.Dequeue();

    public V? Peek() => heap.Head;

    /// <summary>Removes the first entry with that key and gives its value.</summary>
    public V? Remove(K key) => heap.Remove(key);

    /// <summary>An accepted value that stands at the priority or above it; not always the highest.</summary>
    public V? FindByPriority(P priority, Predicate<V> match) => heap.Find(priority, match);

    /// <summary>Empties the queue without an event.</summary>
    public int Clear()
    {
        heap.Clear();
        return 0;
    }

    /// <summary>Whether the first must stand above the second; true for equals. Override it for another order.</summary>
    protected virtual bool IsHigher(P p1, P p2) => Comparer<P>.Default.Compare(p1, p2) <= 0;

    private void RaiseHeadChangedEvent(V? oldHead, V? newHead)
    {
        if (!ReferenceEquals(oldHead, newHead))
            FirstElementChanged?.Invoke(this, new KeyedPriorityQueueHeadChangedEventArgs<V>(oldHead, newHead));
    }
}
