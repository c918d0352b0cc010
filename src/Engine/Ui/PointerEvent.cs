using Engine.Rendering;
using Engine.Scene;

namespace Engine.Ui;

/// <summary>What the pointer does: the mouse or a finger.</summary>
public sealed class PointerEvent
{
    /// <summary>The button: 0 left or a finger, 1 right, 2 middle.</summary>
    public int Button { get; set; }
    /// <summary>How many clicks in a row this is.</summary>
    public int ClickCount { get; set; }
    /// <summary>The place on the screen.</summary>
    public Vector2 Position { get; set; }
    /// <summary>How far it has moved since the last frame.</summary>
    public Vector2 Delta { get; set; }
    /// <summary>The camera of the pressed canvas; null over everything.</summary>
    public Camera? PressCamera { get; set; }
    /// <summary>The object of the graphic that was hit.</summary>
    public SceneObject? Hit { get; set; }
}
