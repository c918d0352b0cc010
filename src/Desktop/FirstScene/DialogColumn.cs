using Engine.Ui;

namespace Desktop;

/// <summary>
/// Stacks a dialog's children vertically and fits its own height to them. Empty labels take no space. If the window is too low for everything, the
/// <see cref="ScrolledText"/> shrinks.
/// </summary>
public sealed class DialogColumn : ChildLayout
{
    public float Spacing = 50;
    public float Padding = 70;
    /// <summary>The minimum distance to the top and bottom of the window.</summary>
    public float Margin = 40;

    /// <inheritdoc/>
    protected override void MeasureVertical()
    {
        float excess = Height() - (Transform.Parent!.SceneObject.Get<UiRectangle>()!.Rect.Height - 2 * Margin);
        if (excess > 0 && SceneObject.GetBelow<ScrolledText>() is { } text)
            text.Shrink(excess);
        UiRectangle own = SceneObject.Get<UiRectangle>()!;
        own.SizeDifference = own.SizeDifference with { Y = Height() };
    }

    /// <inheritdoc/>
    protected override void ArrangeVertical()
    {
        float top = -Padding;
        foreach (UiRectangle child in Children)
        {
            child.AnchoredPosition = new(0, top);
            top -= SpaceFor(child);
        }
    }

    private float Height()
    {
        float height = 2 * Padding - Spacing;
        foreach (UiRectangle child in Children)
            height += SpaceFor(child);
        return height;
    }

    private float SpaceFor(UiRectangle child) =>
        child.Rect.Height <= 0 || child.SceneObject.Get<Label>() is { Text.Length: 0 } ? 0 : child.Rect.Height + Spacing;
}
