using Engine.Scene;

namespace Engine.Ui;

/// <summary>Something to click.</summary>
public sealed class Button : Control
{
    /// <summary>It was clicked.</summary>
    public Signal Clicked { get; set; } = new();
}
