namespace Engine.Rendering;

/// <summary>Draw calls for one picture. It keeps its memory from frame to frame.</summary>
internal sealed class DrawList
{
    private DrawItem[] items = new DrawItem[64];

    public int Count { get; private set; }

    public ref readonly DrawItem this[int i] => ref items[i];

    public void Add(in DrawItem item)
    {
        if (Count == items.Length)
            Array.Resize(ref items, Count * 2);
        items[Count++] = item;
    }

    public void Clear()
    {
        Array.Clear(items, 0, Count);
        Count = 0;
    }
}
