namespace Outpost;

/// <summary>A grid of equal tiles, in as many columns as fit.</summary>
public sealed class Tiles : Arrangement
{
    /// <summary>The minimum width of a column.</summary>
    public float LeastWidth { get; set; } = 300;

    /// <summary>The minimum height of a tile; all tiles are as high as the highest.</summary>
    public float Height { get; set; } = 200;

    /// <summary>The height up to which tiles grow into free space.</summary>
    public float MaxHeight { get; set; }

    private int Columns => Math.Max(1, (int)((Room(0) + Spacing) / (LeastWidth + Spacing)));

    private int Rows => (Children.Count + Columns - 1) / Columns;

    private float MinRowHeight
    {
        get
        {
            float height = Height;
            foreach (UiRectangle child in Children)
                height = Math.Max(height, LengthOf(child, 1));
            return height;
        }
    }

    protected override float Measure(int axis)
    {
        return axis == 0 ? LeastWidth : Rows * (MinRowHeight + Spacing) - Spacing;
    }

    protected override void Arrange(int axis)
    {
        int columns = Columns;
        float length = axis == 0 ? (Room(0) + Spacing) / columns - Spacing
            : Math.Max(MinRowHeight, Math.Min(MaxHeight, (Room(1) + Spacing) / Math.Max(1, Rows) - Spacing));
        IReadOnlyList<UiRectangle> children = Children;
        for (int i = 0; i < children.Count; i++)
            Place(children[i], axis, (axis == 0 ? i % columns : i / columns) * (length + Spacing), length);
    }
}
