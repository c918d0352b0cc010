/*
 * Sizes and places the children on each horizontal layout pass, from the width of its own
 * rectangle and the number of children.
 */
using Engine.Ui;

namespace Desktop;

/// <summary>Lays out the visible buttons in a centred row, with equal widths up to a maximum.</summary>
public sealed class ButtonRow : ChildLayout
{
    public float Spacing = 30;
    public float WidestButton = 400;

    /// <inheritdoc/>
    protected override void ArrangeHorizontal()
    {
        int count = Children.Count;
        if (count == 0)
            return;
        float rowWidth = SceneObject.Get<UiRectangle>()!.Rect.Width;
        // With a row of 1080 and the default values, three buttons get (1080 - 60) / 3 = 340 each,
        // while two would get 525 and are held to 400.
        float width = Math.Min(WidestButton, (rowWidth - (count - 1) * Spacing) / count);
        float x = -(count * width + (count - 1) * Spacing) / 2;
        foreach (UiRectangle button in Children)
        {
            // Both horizontal anchors sit at the centre, so the edges below are offsets from it;
            // vertically the button fills the row.
            button.AnchorMin = new(0.5f, 0);
            button.AnchorMax = new(0.5f, 1);
            button.Pivot = new(0.5f);
            (button.EdgeMin, button.EdgeMax) = (new(x, 0), new(x + width, 0));
            x += width + Spacing;
        }
    }
}
