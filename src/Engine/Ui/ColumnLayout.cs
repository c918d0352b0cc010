namespace Engine.Ui;

/// <summary>Places its children one below the other.</summary>
public sealed class ColumnLayout : ChildLayout
{
    private float spacing;
    private Vector4 padding;

    /// <summary>The gap between adjacent children.</summary>
    public float Spacing { get => spacing; set => Change(ref spacing, value); }

    /// <summary>The space around the children: left, bottom, right, top.</summary>
    public Vector4 Padding { get => padding; set => Change(ref padding, value); }

    /// <inheritdoc/>
    protected override void ArrangeHorizontal()
    {
        foreach (UiRectangle child in Rectangles)
            Place(child, 0, LineLayout.Start(padding, 0), canStretch: !IsFitted(0));
    }

    /// <inheritdoc/>
    protected override void ArrangeVertical()
    {
        float y = LineLayout.Start(padding, 1);
        foreach (UiRectangle child in Rectangles)
        {
            Place(child, 1, y);
            y += child.Size.Y + spacing;
        }
    }

    internal override Vector2 PreferredSize => LineLayout.Measure(Children, 1, spacing, padding);
}
