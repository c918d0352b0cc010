/*
 * Keeps nodes in a list laid out as a binary tree: the children of index i sit at 2i+1 and 2i+2,
 * and isHigher(parent, child) holds throughout, so index 0 is the head. Enqueue sifts a new node
 * up from the end, while Dequeue and Remove go through RemoveAt, which fills the gap and restores
 * the order. These three report a new head through the callback, after the list is consistent
 * again. The order of ties relies on isHigher returning true for equal priorities.
 */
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
        // Must be read before the node is added: in an empty heap the new node is at index 0 at
        // once, and the change from null would go unnoticed.
        V? oldHead = Head;
        var node = new Node(key, value, priority);
        nodes.Add(node);
        int index = nodes.Count - 1;
        // Sifts up past equal priorities too, so the newest of equals can become the head.
        for (; index > 0 && isHigher(priority, nodes[Parent(index)].Priority); index = Parent(index))
            nodes[index] = nodes[Parent(index)];
        nodes[index] = node;
        NotifyIfHeadChanged(oldHead);
    }

    public V? Dequeue()
    {
        if (nodes.Count == 0)
            return null;
        V oldHead = nodes[0].Value;
        RemoveAt(0);
        headChanged(oldHead, Head);
        return oldHead;
    }

    public V? Remove(K key)
    {
        // Scans in list order, so among duplicate keys the entry nearest the front goes, which
        // need not be the one with the highest priority.
        int index = nodes.FindIndex(node => EqualityComparer<K>.Default.Equals(node.Key, key));
        if (index < 0)
            return null;
        V? oldHead = Head;
        V removed = nodes[index].Value;
        RemoveAt(index);
        NotifyIfHeadChanged(oldHead);
        return removed;
    }

    public void Clear() => nodes.Clear();

    /// <summary>Depth-first search for a matching value whose priority is at least as high as the given one.</summary>
    public V? Find(P priority, Predicate<V> match, int index = 0)
    {
        // No node below this one comes before it, so once its priority falls short of the given
        // one the whole subtree can be skipped.
        if (index >= nodes.Count || !isHigher(nodes[index].Priority, priority))
            return null;
        V value = nodes[index].Value;
        return value != null && match(value) ? value : Find(priority, match, Left(index)) ?? Find(priority, match, Left(index) + 1);
    }

    private static int Parent(int index) => (index - 1) / 2;

    private static int Left(int index) => 2 * index + 1;

    private void NotifyIfHeadChanged(V? oldHead)
    {
        if (!EqualityComparer<V>.Default.Equals(oldHead, Head))
            headChanged(oldHead, Head);
    }

    /// <summary>Moves the last node into the gap and sifts it down or up.</summary>
    private void RemoveAt(int index)
    {
        int last = nodes.Count - 1;
        nodes[index] = nodes[last];
        nodes.RemoveAt(last);
        if (index == last)
            return;
        SiftDown(index);
        // The last node may come from another branch and belong above the gap. With priorities 1,
        // 5, 2, 6, 7, 3, removing the 6 at index 3 puts 3 under 5, and one swap gives 1, 3, 2, 5,
        // 7.
        for (; index > 0 && !isHigher(nodes[Parent(index)].Priority, nodes[index].Priority); index = Parent(index))
            Swap(index, Parent(index));
    }

    private void SiftDown(int index)
    {
        while (true)
        {
            int best = index;
            for (int child = Left(index); child <= Left(index) + 1 && child < nodes.Count; child++)
            {
                // An equal child also wins and moves up. The loop still ends, because index grows
                // with each swap.
                if (isHigher(nodes[child].Priority, nodes[best].Priority))
                    best = child;
            }

            if (best == index)
                return;
            Swap(index, best);
            index = best;
        }
    }

    private void Swap(int a, int b) => (nodes[a], nodes[b]) = (nodes[b], nodes[a]);

    private readonly record struct Node(K Key, V Value, P Priority);
}
