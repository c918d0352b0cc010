using Engine.Scene;
using Engine.Ui;

/// <summary>Draws a line under a text, or through it.</summary>
public sealed class UnderLineText : StageBehaviour
{
    /// <summary>The text that gets its line by itself.</summary>
    public Label? linkText;
    public UnderLineType underLineType;
    public bool autoLink = true;

    /// <summary>What the line is made of.</summary>
    public string underLineText { get; set; } = "_";

    /// <summary>Gives a text its line and, if asked to, makes it a button.</summary>
    public void CreateLink(Label? text, Action? onClick)
    {
        if (text == null)
            return;
        Label line = Copy(text);
        line.Text = underLineText;
        float share = MathF.Round(text.PreferredWidth / line.PreferredWidth);
        // A letter without width never fills a line.
        if (share > 1 && float.IsFinite(share))
            line.Text = string.Concat(Enumerable.Repeat(underLineText, (int)share));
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

        // The line has no line of its own, and is no button.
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
