using Engine.Application;

namespace Engine.Ui;

/// <summary>
/// An immediate-mode UI for debugging; y points down from the top of the screen.
/// Its controls throw <see cref="InvalidOperationException"/> outside of <see cref="IDebugPanel.DrawDebug"/>.
/// </summary>
public static class DebugUi
{
    /// <summary>The style of boxes.</summary>
    public static DebugStyle BoxStyle => Panels.BoxStyle;
    /// <summary>The default style of labels.</summary>
    public static DebugStyle LabelStyle => Panels.LabelStyle;
    /// <summary>The default style of buttons.</summary>
    public static DebugStyle ButtonStyle => Panels.ButtonStyle;
    /// <summary>The default style of toggles.</summary>
    public static DebugStyle ToggleStyle => Panels.ToggleStyle;
    /// <summary>The event being handled; null outside of <see cref="IDebugPanel.DrawDebug"/>.</summary>
    public static DebugEvent? Event => Panels.Event;

    private static DebugPanels Panels => Module<UiState>.Current.Debug;

    /// <summary>Begins an area, relative to the current one; the following controls are stacked in it from the top down.</summary>
    public static void Begin(Rect area) => Panels.Begin(area);

    /// <summary>Ends the area of the matching <see cref="Begin"/>.</summary>
    public static void End() => Panels.End();

    /// <summary>Adds vertical space before the next control.</summary>
    public static void Space(float pixels) => Panels.Reserve(pixels);

    /// <summary>Draws a box with a title, relative to the current area.</summary>
    public static void Box(Rect area, string text) => Panels.DrawBox(Panels.InArea(area), text);

    /// <summary>Draws a text; by default as wide as the area and as high as the text needs.</summary>
    public static void Label(string text, DebugStyle? style = null, float width = 0, float height = 0)
    {
        style ??= LabelStyle;
        Panels.DrawLabel(Panels.Place(text, style, width, height), text, style);
    }

    /// <summary>Draws a button; returns true for the event that completes a click on it.</summary>
    public static bool Button(string text, DebugStyle? style = null, float width = 0, float height = 0)
    {
        style ??= ButtonStyle;
        Rect place = Panels.Place(text, style, width, height);
        bool isClicked = Panels.Press(place, out bool isPressed);
        Panels.DrawButton(place, text, style, isPressed);
        return isClicked;
    }

    /// <summary>Draws a checkbox and returns its new state.</summary>
    public static bool Toggle(bool on, string text, DebugStyle? style = null, float width = 0, float height = 0)
    {
        style ??= ToggleStyle;
        Rect place = Panels.Place(text, style, width, height);
        bool isClicked = Panels.Press(place, out bool isPressed);
        Panels.DrawToggle(place, on, text, style, isPressed);
        return on != isClicked;
    }
}
