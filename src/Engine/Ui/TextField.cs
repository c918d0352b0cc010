using Engine.Scene;

namespace Engine.Ui;

/// <summary>A text that the player writes.</summary>
public sealed class TextField : Control
{
    /// <summary>What is written in it.</summary>
    public string Text { get; set; } = "";
    /// <summary>Whether Enter begins a new line.</summary>
    public bool Multiline { get; set; }
    /// <summary>Shows the text.</summary>
    public Label? TextLabel { get; set; }
    /// <summary>Shows while there is no text.</summary>
    public Label? Placeholder { get; set; }
    /// <summary>The player has changed the text.</summary>
    public Signal<string> Changed { get; set; } = new();
    /// <summary>The player has left the field, or finished with Enter.</summary>
    public Signal<string> EditingEnded { get; set; } = new();
}
