namespace Kp.ActionScript;

/// <summary>A FIFO pool of nodes in a ring buffer. One slot always stays empty, so it holds size - 1 nodes.</summary>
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
