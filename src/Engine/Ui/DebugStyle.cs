using Engine.Graphics;
using Engine.Text;

namespace Engine.Ui;

/// <summary>The look of a piece of the debug UI.</summary>
public sealed class DebugStyle
{
    /// <summary>The letters' height in pixels.</summary>
    public int FontSize { get; set; } = 13;
    /// <summary>The letters' colour.</summary>
    public Color Color { get; set; } = Color.White;
    /// <summary>Where the text stands.</summary>
    public TextAnchor Anchor { get; set; }
    /// <summary>What is behind the text.</summary>
    public Texture? Background { get; set; }
    /// <summary>The same while pressed.</summary>
    public Texture? PressedBackground { get; set; }
}
