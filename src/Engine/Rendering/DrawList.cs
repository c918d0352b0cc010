using Engine.Graphics;

namespace Engine.Rendering;

/// <summary>Draw calls for one picture. It keeps its memory from frame to frame.</summary>
internal sealed class DrawList
{
    private static readonly Comparison<Key> nearFirst = static (a, b) =>
        a.Queue != b.Queue ? a.Queue.CompareTo(b.Queue) : a.Distance != b.Distance ? a.Distance.CompareTo(b.Distance) : a.Place.CompareTo(b.Place);

    private static readonly Comparison<Key> farFirst = static (a, b) =>
        a.Order != b.Order ? a.Order.CompareTo(b.Order)
        : a.Queue != b.Queue ? a.Queue.CompareTo(b.Queue)
        : a.Distance != b.Distance ? b.Distance.CompareTo(a.Distance) : a.Place.CompareTo(b.Place);

    private DrawItem[] items = new DrawItem[64];
    private Key[] keys = [];

    public int Count { get; private set; }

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

    /// <summary>Draws all items in their order, each with the passes of its material that have one of the tags.</summary>
    public void Draw(GraphicsState graphics, SortOrder order, ReadOnlySpan<string> tags)
    {
        if (keys.Length < Count)
            keys = new Key[items.Length];
        Span<Key> sorted = keys.AsSpan(0, Count);
        for (int i = 0; i < Count; i++)
            sorted[i] = new(items[i].Order, items[i].Queue, items[i].Distance, i);
        sorted.Sort(order == SortOrder.Opaque ? nearFirst : farFirst);

        foreach (Key key in sorted)
        {
            ref DrawItem item = ref items[key.Place];
            var values = new DrawValues { Place = item.Place, Clip = item.Clip, MainTexture = item.MainTexture, Block = item.Block };
            foreach (string tag in tags)
            {
                foreach (ShaderPass pass in item.Material.Shader.Passes)
                {
                    if (pass.Tag == tag && item.Material.HasPass(tag))
                        graphics.Draw(item.Geometry, item.FirstIndex, item.IndexCount, item.Material, pass, values, item.Places);
                }
            }
        }
    }

    private readonly record struct Key(int Order, int Queue, float Distance, int Place);
}
