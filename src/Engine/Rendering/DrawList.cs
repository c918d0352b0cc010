using Engine.Graphics;

namespace Engine.Rendering;

/// <summary>Sorts draw calls and merges compatible ones by instancing. Its arrays are reused from frame to frame.</summary>
internal sealed class DrawList
{
    private const int MaxInstances = 4096;

    private static readonly Comparison<Key> nearFirst = static (a, b) =>
        a.Queue != b.Queue ? a.Queue.CompareTo(b.Queue) : a.Distance != b.Distance ? a.Distance.CompareTo(b.Distance) : a.Index.CompareTo(b.Index);

    private static readonly Comparison<Key> farFirst = static (a, b) =>
        a.Order != b.Order ? a.Order.CompareTo(b.Order)
        : a.Queue != b.Queue ? a.Queue.CompareTo(b.Queue)
        : a.Distance != b.Distance ? b.Distance.CompareTo(a.Distance) : a.Index.CompareTo(b.Index);

    private readonly Dictionary<(Geometry, Material, bool IsMirrored), int> firstOfKind = [];
    private DrawItem[] items = new DrawItem[64];
    private Key[] keys = [];
    // Each batch is a linked list through the item indices. Its head also knows the last item; Last is -1 for the other members.
    private (int Next, int Last)[] batches = [];
    private Instance[] instances = [];
    private InstanceBuffer? buffer;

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

    /// <summary>Sorts, batches and draws all items with the passes that the settings select.</summary>
    public void Draw(DrawContext drawContext, SortOrder order, in DrawSettings settings)
    {
        if (Count == 0)
            return;
        if (keys.Length < Count)
            (keys, batches) = (new Key[items.Length], new (int, int)[items.Length]);
        Span<Key> sorted = keys.AsSpan(0, Count);
        for (int i = 0; i < Count; i++)
            sorted[i] = new(items[i].Order, items[i].Queue, items[i].Distance, i);
        sorted.Sort(order == SortOrder.Opaque ? nearFirst : farFirst);
        BuildBatches(sorted, order, canBatch: settings.Override is null);

        foreach (Key key in sorted)
        {
            var (next, last) = batches[key.Index];
            if (last < 0)
                continue;
            ref DrawItem item = ref items[key.Index];
            if (next < 0)
                Draw(drawContext, item, settings, item.Instances);
            else
                DrawBatch(drawContext, key.Index, settings);
        }
    }

    private static void Draw(DrawContext drawContext, in DrawItem item, in DrawSettings settings, InstanceBuffer? instances)
    {
        DrawValues values = item.Values;
        Material material = item.Material;
        for (int i = 0; i < settings.TagCount; i++)
        {
            string? tag = settings.TagAt(i);
            foreach (ShaderPass pass in material.Shader.Passes)
            {
                if (pass.Tag != tag || !material.HasPass(tag))
                    continue;
                if (settings.Override is not { } other || other == null)
                {
                    drawContext.Draw(item.Geometry, item.FirstIndex, item.IndexCount, material, pass, values, instances);
                    continue;
                }

                // With an override material, the item's own passes only decide whether it is drawn.
                values.Overridden = material;
                if ((uint)settings.OverridePass < (uint)other.Shader.Passes.Length)
                    drawContext.Draw(item.Geometry, item.FirstIndex, item.IndexCount, other, other.Shader.Passes[settings.OverridePass], values, instances);
                return;
            }
        }
    }

    /// <summary>
    /// Links compatible items into batches: opaque ones in any order, transparent ones only when adjacent.
    /// Batching is off under an override material, which doesn't know the items' per-instance properties.
    /// </summary>
    private void BuildBatches(Span<Key> sorted, SortOrder order, bool canBatch)
    {
        firstOfKind.Clear();
        int before = -1;
        foreach (Key key in sorted)
        {
            int i = key.Index;
            batches[i] = (-1, i);
            ref DrawItem item = ref items[i];
            var kind = (item.Geometry, item.Material, DrawContext.IsMirrored(item.Matrix));
            int first = order == SortOrder.Transparent ? before : firstOfKind.GetValueOrDefault(kind, -1);
            if (canBatch && first >= 0 && items[first].Queue == item.Queue && items[first].CanBatchWith(item))
            {
                batches[batches[first].Last].Next = i;
                batches[first].Last = i;
                batches[i].Last = -1;
                continue;
            }

            before = i;
            if (order == SortOrder.Opaque)
                firstOfKind[kind] = i;
        }
    }

    private void DrawBatch(DrawContext drawContext, int first, in DrawSettings settings)
    {
        buffer ??= new(drawContext.Device);
        if (instances.Length < Count)
            instances = new Instance[items.Length];
        int count = 0;
        for (int i = first; i >= 0; i = batches[i].Next)
        {
            instances[count++] = drawContext.InstanceOf(items[i].Material, items[i].Values);
            if (count < MaxInstances && batches[i].Next >= 0)
                continue;
            buffer.Write(instances.AsSpan(0, count));
            Draw(drawContext, items[first], settings, buffer);
            count = 0;
        }
    }

    private readonly record struct Key(int Order, int Queue, float Distance, int Index);
}
