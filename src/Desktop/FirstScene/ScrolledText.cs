using Engine.Ui;

namespace Desktop;

/// <summary>The viewport of a label. It is as high as the text, unless the layout above it has less space.</summary>
public sealed class ScrolledText : ChildLayout
{
    public Label? Text;

    /// <inheritdoc/>
    protected override void MeasureVertical()
    {
        if (Text == null)
            return;
        float height = Text.Text.Length == 0 ? 0 : Text.PreferredHeight;
        SetHeight(Text.Rectangle, height);
        // A new text starts at its top.
        Text.Rectangle.AnchoredPosition = default;
        SetHeight(SceneObject.Get<UiRectangle>()!, height);
    }

    /// <summary>Makes the viewport smaller than the text.</summary>
    internal void Shrink(float excess)
    {
        UiRectangle own = SceneObject.Get<UiRectangle>()!;
        SetHeight(own, Math.Max(0, own.Rect.Height - excess));
    }

    private static void SetHeight(UiRectangle rectangle, float height) => rectangle.SizeDifference = rectangle.SizeDifference with { Y = height };
}
