using Engine.Ui;

namespace Desktop;

/// <summary>Stacks a dialog's children vertically and fits its own height to them. Empty labels take no space.</summary>
public sealed class DialogColumn : ChildLayout
{
    public float Spacing = 50;
    public float Padding = 70;

    /// <inheritdoc/>
    protected override void MeasureVertical()
    {
        float height = 2 * Padding - Spacing;
        foreach (UiRectangle child in Children)
            height += SpaceFor(child);
        UiRectangle own = SceneObject.Get<UiRectangle>()!;
        own.SizeDifference = own.SizeDifference with { Y = height };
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

    private float SpaceFor(UiRectangle child) => child.SceneObject.Get<Label>() is { Text.Length: 0 } ? 0 : child.Rect.Height + Spacing;
}
