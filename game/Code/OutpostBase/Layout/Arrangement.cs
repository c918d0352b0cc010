namespace Outpost;

/// <summary>The base of the game's layouts, which measure their preferred size and size their children.</summary>
public abstract class Arrangement : ChildLayout
{
    /// <summary>The gap between two children.</summary>
    [Stored]
    public float Spacing { get; set; } = Look.Gap;

    /// <summary>The gap between the children and the layout's edges.</summary>
    [Stored]
    public float Padding { get; set; }

    /// <summary>Whether the layout takes its preferred height, as the content of a scroll view must.</summary>
    public bool FitsHeight { get; set; }

    /// <summary>With <see cref="FitsHeight"/>: stretches over its parent and only extends below it when the content is taller.</summary>
    public bool FillsParent { get; set; }

    /// <summary>The preferred size, from the last layout pass.</summary>
    public Vector2 Wanted { get; private set; }

    protected override void MeasureHorizontal() => Wanted = Wanted with { X = Measure(0) + 2 * Padding };

    protected override void MeasureVertical()
    {
        Wanted = Wanted with { Y = Measure(1) + 2 * Padding };
        if (FitsHeight)
            SetLength(Own, 1, FillsParent ? Math.Max(0, Wanted.Y - Transform.Parent!.SceneObject.Get<UiRectangle>()!.Rect.Height) : Wanted.Y);
    }

    protected override void ArrangeHorizontal() => Arrange(0);

    protected override void ArrangeVertical() => Arrange(1);

    /// <summary>The length that the children need along an axis.</summary>
    protected abstract float Measure(int axis);

    /// <summary>Places the children along an axis.</summary>
    protected abstract void Arrange(int axis);

    protected UiRectangle Own => SceneObject.Get<UiRectangle>()!;

    /// <summary>The length inside the padding along an axis.</summary>
    protected float Room(int axis) => (axis == 0 ? Own.Rect.Width : Own.Rect.Height) - 2 * Padding;

    protected static float LengthOf(UiRectangle child, int axis)
    {
        Cell? cell = child.SceneObject.Get<Cell>();
        if (cell != null && cell.Size[axis] > 0)
            return cell.Size[axis];
        return Math.Max(ContentLength(child.SceneObject, axis), axis == 1 && cell != null ? cell.MinHeight : 0);
    }

    private static float ContentLength(SceneObject o, int axis)
    {
        if (o.Get<Arrangement>() is { } arrangement)
            return arrangement.Wanted[axis];
        if (o.Get<Label>() is { } label)
            return MathF.Ceiling(axis == 0 ? label.PreferredWidth : label.PreferredHeight);
        return 0;
    }

    /// <summary>Sets a child's offset from the left or top edge, and its length.</summary>
    protected void Place(UiRectangle child, int axis, float start, float length)
    {
        Vector2 min = child.AnchorMin, max = child.AnchorMax, position = child.AnchoredPosition;
        min[axis] = max[axis] = axis;
        (child.AnchorMin, child.AnchorMax) = (min, max);
        SetLength(child, axis, length);
        float along = Padding + start;
        position[axis] = axis == 0 ? along + child.Pivot.X * length : -along - (1 - child.Pivot.Y) * length;
        child.AnchoredPosition = position;
    }

    private static void SetLength(UiRectangle rectangle, int axis, float length)
    {
        Vector2 size = rectangle.SizeDifference;
        size[axis] = length;
        rectangle.SizeDifference = size;
    }
}
