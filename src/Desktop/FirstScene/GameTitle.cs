using Engine.Application;
using Engine.Scene;
using Engine.Ui;

namespace Desktop;

/// <summary>Shows the game's name, the setting Window.Title, on the label of the same object. A long name gets smaller letters.</summary>
public sealed class GameTitle : StageBehaviour
{
    private Label label = null!;
    private TextSpacing spacing = null!;
    private int fontSize;
    private float fullSpacing, room;

    /// <inheritdoc/>
    protected override void OnStarted()
    {
        label = SceneObject.Get<Label>()!;
        spacing = SceneObject.Get<TextSpacing>()!;
        (fontSize, fullSpacing) = (label.FontSize, spacing.Spacing);
        label.Markup = false;
        label.Text = App.ProductName;
    }

    /// <inheritdoc/>
    protected override void OnLateFrame()
    {
        if (label.Rectangle.Rect.Width == room)
            return;
        room = label.Rectangle.Rect.Width;
        label.FontSize = fontSize;
        float scale = Math.Min(1, room / (label.PreferredWidth + fullSpacing * label.Text.Length));
        label.FontSize = Math.Max(1, (int)(fontSize * scale));
        spacing.Spacing = fullSpacing * scale;
    }
}
