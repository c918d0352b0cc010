using System.Collections.ObjectModel;

namespace QUON.GameUtil.Collections;

/// <summary>The binary heap behind both priority queues. The queue supplies the ordering and a callback for changes of the head.</summary>
internal sealed class Heap<K, V, P>(Func<P, P, bool> isHigher, Action<V?, V?> headChanged) where V : class
{
    private readonly List<Node> nodes = [];

    public int Count => nodes.Count;

    public V? Head => nodes.Count > 0 ? nodes[0].Value : null;

    public ReadOnlyCollection<K> Keys => nodes.ConvertAll(node => node.Key).AsReadOnly();

    public ReadOnlyCollection<V> Values => nodes.ConvertAll(node => node.Value).AsReadOnly();

    public void Enqueue(K key, V value, P priority)
    {
        V? oldHead = Head;
        var node = new Node(key, value, priority);
        nodes.Add(node);
        int place = nodes.Count - 1;
        // Sifts up past equal priorities too, so the newest of equals can become the head.
        for (; place > 0 && isHigher(priority, nodes[Parent(place)].Priority); place = Parent(place))
            nodes[place] = nodes[Parent(place)];
        nodes[place] = node;
        TellUnlessEqual(oldHead);
    }

    public V? Dequeue()
    {
        if (nodes.Count == 0)
            return null;
        V oldHead = nodes[0].Value;
        TakeOut(0);
        headChanged(oldHead, Head);
        return oldHead;
    }

    public V? Remove(K key)
    {
        int place = nodes.FindIndex(node => EqualityComparer<K>.Default.Equals(node.Key, key));
        if (place < 0)
            return null;
        V? oldHead = Head;
        V removed = nodes[place].Value;
        TakeOut(place);
        TellUnlessEqual(oldHead);
        return removed;
    }

    public void Clear() => nodes.Clear();

    /// <summary>Depth-first search for a matching value whose priority is at least as high as the given one.</summary>
    public V? Find(P priority, Predicate<V> match, int place = 0)
    {
        if (place >= nodes.Count || !isHigher(nodes[place].Priority, priority))
            return null;
        V value = nodes[place].Value;
        return value != null && match(value) ? value : Find(priority, match, Left(place)) ?? Find(priority, match, Left(place) + 1);
    }

    private static int Parent(int place) => (place - 1) / 2;

    private static int Left(int place) => 2 * place + 1;

    private void TellUnlessEqual(V? oldHead)
    {
        if (!EqualityComparer<V>.Default.Equals(oldHead, Head))
            headChanged(oldHead, Head);
    }

    /// <summary>Moves the last node into the gap and sifts it down or up.</summary>
    private void TakeOut(int place)
    {
        int last = nodes.Count - 1;
        nodes[place] = nodes[last];
        nodes.RemoveAt(last);
        if (place == last)
            return;
        SiftDown(place);
        for (; place > 0 && !isHigher(nodes[Parent(place)].Priority, nodes[place].Priority); place = Parent(place))
            Swap(place, Parent(place));
    }

    private void SiftDown(int place)
    {
        while (true)
        {
            int best = place;
            for (int child = Left(place); child <= Left(place) + 1 && child < nodes.Count; child++)
            {
                if (isHigher(nodes[child].Priority, nodes[best].Priority))
                    best = child;
            }

            if (best == place)
                return;
            Swap(place, best);
            place = best;
        }
    }

    private void Swap(int a, int b) => (nodes[a], nodes[b]) = (nodes[b], nodes[a]);

    private readonly record struct Node(K Key, V Value, P Priority);
}
