namespace Engine.Ui;

/// <summary>Places its children side by side.</summary>
public sealed class RowLayout : ChildLayout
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
        float x = LineLayout.Start(padding, 0);
        foreach (UiRectangle child in Rectangles)
        {
            Place(child, 0, x);
            x += child.Size.X + spacing;
        }
    }

    /// <inheritdoc/>
    protected override void ArrangeVertical()
    {
        foreach (UiRectangle child in Rectangles)
            Place(child, 1, LineLayout.Start(padding, 1), canStretch: !IsFitted(1));
    }

    internal override Vector2 PreferredSize => LineLayout.Measure(Children, 0, spacing, padding);
}
