namespace Kp.ActionScript;

/// <summary>Spare nodes of a kind, the oldest first. One place of the ring stays free.</summary>
internal sealed class NodeRing<T>(int size) where T : ActionDataBase, new()
{
    private readonly T?[] nodes = new T?[size];
    private int start, end;

    public T Take()
    {
        if (start == end)
            return new T();
        T? node = nodes[start];
        nodes[start] = null;
        start = (start + 1) % nodes.Length;
        return node ?? new T();
    }

    public void Put(T node)
    {
        int next = (end + 1) % nodes.Length;
        if (next == start)
            return;
        node.Clear();
        nodes[end] = node;
        end = next;
    }
}
