using Engine.Scene;
using Engine.Ui;

/// <summary>Underlines or strikes through a label, using a copy of it filled with "_" or "-".</summary>
public sealed class UnderLineText : StageBehaviour
{
    /// <summary>The label that gets a line at start if <see cref="autoLink"/> is set.</summary>
    public Label? linkText;
    public UnderLineType underLineType;
    public bool autoLink = true;

    // Stored, so that a clone replaces the line that it got from the original.
    [Stored]
    private Label? line;

    /// <summary>The string that is repeated to form the line.</summary>
    public string underLineText { get; set; } = "_";

    /// <summary>Adds the line to a label, or replaces it for a new text. With <paramref name="onClick"/>, also makes the label a button.</summary>
    public void CreateLink(Label? text, Action? onClick)
    {
        if (text == null)
            return;
        if (line != null && line.Transform.Parent == text.Transform)
            DestroyNow(line.SceneObject);
        line = Copy(text);
        line.Text = underLineText;
        float repeats = MathF.Round(text.PreferredWidth / line.PreferredWidth);
        // The count is infinite or NaN if the line's character has no width.
        if (repeats > 1 && float.IsFinite(repeats))
            line.Text = string.Concat(Enumerable.Repeat(underLineText, (int)repeats));
        if (onClick != null)
            ObjectCommon.GetOrAddComponent<Button>(text.SceneObject)!.Clicked.Add(onClick);
    }

    protected override void OnCreated() => underLineText = underLineType == UnderLineType.Center ? "-" : "_";

    protected override void OnStarted()
    {
        if (autoLink)
            CreateLink(linkText, null);
    }

    private static Label Copy(Label text)
    {
        Label line = Clone(text, text.Transform);
        line.SceneObject.Name = "Underline";
        (line.Transform.LocalAngles, line.Transform.LocalScale) = (Vector3.Zero, Vector3.One);
        UiRectangle rectangle = line.Rectangle;
        (rectangle.AnchorMin, rectangle.AnchorMax) = (Vector2.Zero, Vector2.One);
        (rectangle.EdgeMin, rectangle.EdgeMax) = (Vector2.Zero, Vector2.Zero);
        rectangle.AnchoredPosition3 = Vector3.Zero;

        // The clone must not underline itself in turn or act as a button.
        if (line.SceneObject.Get<UnderLineText>() is { } copied)
            copied.autoLink = false;
        if (line.SceneObject.Get<Button>() is { } button)
            DestroyNow(button);
        return line;
    }
}

public enum UnderLineType
{
    Bottom = 0,
    Center = 1,
}
