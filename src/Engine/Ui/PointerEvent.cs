using Engine.Rendering;
using Engine.Scene;

namespace Engine.Ui;

/// <summary>The state of one mouse or touch press, from down to up.</summary>
public sealed class PointerEvent
{
    /// <summary>The button: 0 left or a finger, 1 right, 2 middle.</summary>
    public int Button { get; set; }
    /// <summary>The number of successive clicks; 2 for a double click.</summary>
    public int ClickCount { get; set; }
    /// <summary>The position in pixels from the bottom left of the screen.</summary>
    public Vector2 Position { get; set; }
    /// <summary>The movement in pixels since the last frame.</summary>
    public Vector2 Delta { get; set; }
    /// <summary>The camera of the pressed canvas; null for an overlay canvas.</summary>
    public Camera? PressCamera { get; set; }
    /// <summary>The object whose graphic was under the pointer when the press began, or null.</summary>
    public SceneObject? Hit { get; set; }
}
