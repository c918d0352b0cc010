using Engine.Text;

namespace Outpost;

/// <summary>Compact parts for the mail scenes, which have many controls and look them up by name.</summary>
internal static class MailParts
{
    public const float Gap = Look.Gap / 2, ButtonHeight = 64, InputHeight = 52;
    public const int TinySize = 20;

    public static T Named<T>(this T part, string name) where T : Component
    {
        part.Name = name;
        return part;
    }

    public static T Hidden<T>(this T part) where T : Component
    {
        part.SceneObject.Active = false;
        return part;
    }

    public static UiRectangle Rectangle(this Component part) => part.SceneObject.Get<UiRectangle>()!;

    /// <summary>Anchors a part between two fractions of its parent's width, at a distance from the top edge.</summary>
    public static T AtTop<T>(this T part, float left, float right, float distance, float height) where T : Component =>
        part.AtEdge(left, right, edge: 1, -distance, height);

    /// <summary>Anchors a part between two fractions of its parent's width, at a distance from the bottom edge.</summary>
    public static T AtBottom<T>(this T part, float left, float right, float distance, float height) where T : Component =>
        part.AtEdge(left, right, edge: 0, distance, height);

    public static Button SmallButton(this Component parent, string text, Color color)
    {
        Button button = parent.Button(text, clicked: null, color).Sized(0, ButtonHeight).Growing();
        button.Caption().FontSize = Look.SmallSize;
        return button;
    }

    /// <summary>A button whose caption the test screen writes, in Chinese, above a translation.</summary>
    public static Button TranslatedButton(this Component parent, string translation, Color color)
    {
        Button button = parent.SmallButton("", color).Named(translation);
        button.Caption().AtTop(0, 1, 3, 34);
        button.Text(translation, TinySize, Look.DarkText, TextAnchor.MiddleCenter).Named("Translation").AtBottom(0, 1, 2, 30);
        return button;
    }

    /// <param name="clicked">Null reports the click as a command to the mail service.</param>
    public static Button Watched(this Button button, Action? clicked = null)
    {
        button.SceneObject.Add<ClickWatcher>().Clicked = clicked;
        return button;
    }

    public static Label Caption(this Button button) => button.SceneObject.GetBelow<Label>(inactive: true)!;

    public static TextField SmallInput(this Component parent, string name) => parent.Input(size: Look.SmallSize).Sized(0, InputHeight).Named(name);

    public static Label Note(this Component parent, string text = "") => parent.Text(text, Look.SmallSize, Look.QuietText);

    private static T AtEdge<T>(this T part, float left, float right, float edge, float y, float height) where T : Component
    {
        UiRectangle rectangle = part.Rectangle();
        rectangle.AnchorMin = new(left, edge);
        rectangle.AnchorMax = new(right, edge);
        rectangle.Pivot = new(0.5f, edge);
        rectangle.SizeDifference = new(-Gap, height);
        rectangle.AnchoredPosition = new(0, y);
        return part;
    }
}
