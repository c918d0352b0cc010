namespace Engine.Ui;

/// <summary>Why a debug panel is called.</summary>
public sealed class DebugEvent
{
    /// <summary>What happens.</summary>
    public DebugEventKind Kind { get; set; }
    /// <summary>The mouse button.</summary>
    public int Button { get; set; }
    /// <summary>How many clicks in a row this is.</summary>
    public int ClickCount { get; set; }
    /// <summary>The place on the screen, from the top left.</summary>
    public Vector2 Position { get; set; }
}

/// <summary>What a debug panel is told.</summary>
public enum DebugEventKind
{
    /// <summary>It is time to draw.</summary>
    Draw,
    /// <summary>A mouse button went down.</summary>
    MouseDown,
    /// <summary>A mouse button went up.</summary>
    MouseUp,
    /// <summary>A key went down.</summary>
    KeyDown,
}
