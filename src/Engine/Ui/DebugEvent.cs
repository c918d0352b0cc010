namespace Engine.Ui;

/// <summary>The event for which <see cref="IDebugPanel.DrawDebug"/> is being called.</summary>
public sealed class DebugEvent
{
    /// <summary>An input event, or the draw pass.</summary>
    public DebugEventKind Kind { get; set; }
    /// <summary>The mouse button: 0 left, 1 right, 2 middle.</summary>
    public int Button { get; set; }
    /// <summary>The number of successive clicks; 2 for a double click.</summary>
    public int ClickCount { get; set; }
    /// <summary>The mouse position in pixels from the top left of the screen.</summary>
    public Vector2 Position { get; set; }
}

/// <summary>The kinds of <see cref="DebugEvent"/>.</summary>
public enum DebugEventKind
{
    /// <summary>The draw pass, once per frame after the input events.</summary>
    Draw,
    /// <summary>A mouse button went down.</summary>
    MouseDown,
    /// <summary>A mouse button went up.</summary>
    MouseUp,
    /// <summary>A key went down.</summary>
    KeyDown,
}
