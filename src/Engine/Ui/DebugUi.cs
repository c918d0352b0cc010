using Engine.Application;

namespace Engine.Ui;

/// <summary>Plain texts and buttons for programmers, made anew in each frame; y counts down from the top. Call it from <see cref="IDebugPanel.DrawDebug"/>.</summary>
public static class DebugUi
{
    /// <summary>The look of boxes.</summary>
    public static DebugStyle BoxStyle => Panels.BoxStyle;
    /// <summary>The look of labels.</summary>
    public static DebugStyle LabelStyle => Panels.LabelStyle;
    /// <summary>The look of buttons.</summary>
    public static DebugStyle ButtonStyle => Panels.ButtonStyle;
    /// <summary>The look of toggles.</summary>
    public static DebugStyle ToggleStyle => Panels.ToggleStyle;
    /// <summary>What this call of the panel is for; null outside of one.</summary>
    public static DebugEvent? Event => Panels.Event;

    private static DebugPanels Panels => Module<UiState>.Current.Debug;

    /// <summary>Begins an area within the one around it; what follows is placed in it from the top down.</summary>
    public static void Begin(Rect area) => Panels.Begin(area);

    /// <summary>Ends the area.</summary>
    public static void End() => Panels.End();

    /// <summary>Leaves room.</summary>
    public static void Space(float pixels) => Panels.Take(pixels);

    /// <summary>A frame with a title, at a place in the area.</summary>
    public static void Box(Rect area, string text) => Panels.DrawBox(Panels.InArea(area), text);

    /// <summary>A text; without sizes it is as wide as the area and as high as the text.</summary>
    public static void Label(string text, DebugStyle? style = null, float width = 0, float height = 0)
    {
        style ??= LabelStyle;
        Panels.DrawLabel(Panels.Place(text, style, width, height), text, style);
    }

    /// <summary>True in the call in which it is clicked.</summary>
    public static bool Button(string text, DebugStyle? style = null, float width = 0, float height = 0)
    {
        style ??= ButtonStyle;
        Rect place = Panels.Place(text, style, width, height);
        bool isClicked = Panels.Press(place, out bool isPressed);
        Panels.DrawButton(place, text, style, isPressed);
        return isClicked;
    }

    /// <summary>Gives the new state.</summary>
    public static bool Toggle(bool on, string text, DebugStyle? style = null, float width = 0, float height = 0)
    {
        style ??= ToggleStyle;
        Rect place = Panels.Place(text, style, width, height);
        bool isClicked = Panels.Press(place, out bool isPressed);
        Panels.DrawToggle(place, on, text, style, isPressed);
        return on != isClicked;
    }
}
