namespace Engine.Ui;

/// <summary>Plain texts and buttons for programmers, made anew in each frame; y counts down from the top.</summary>
public static class DebugUi
{
    /// <summary>The look of boxes.</summary>
    public static DebugStyle BoxStyle { get; } = new();
    /// <summary>The look of labels.</summary>
    public static DebugStyle LabelStyle { get; } = new();
    /// <summary>The look of buttons.</summary>
    public static DebugStyle ButtonStyle { get; } = new();
    /// <summary>The look of toggles.</summary>
    public static DebugStyle ToggleStyle { get; } = new();
    /// <summary>What this call of the panel is for.</summary>
    public static DebugEvent? Event => null;

    /// <summary>Begins an area; what follows is placed in it from the top down.</summary>
    public static void Begin(Rect area) { }

    /// <summary>Ends the area.</summary>
    public static void End() { }

    /// <summary>Leaves room.</summary>
    public static void Space(float pixels) { }

    /// <summary>A frame with a title.</summary>
    public static void Box(Rect area, string text) { }

    /// <summary>A text; sizes of 0 follow the text.</summary>
    public static void Label(string text, DebugStyle? style = null, float width = 0, float height = 0) { }

    /// <summary>True in the call in which it is clicked.</summary>
    public static bool Button(string text, DebugStyle? style = null, float width = 0, float height = 0) => false;

    /// <summary>Gives the new state.</summary>
    public static bool Toggle(bool on, string text, DebugStyle? style = null, float width = 0, float height = 0) => on;
}
