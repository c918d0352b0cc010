using Engine.Graphics;
using Engine.Text;

namespace Engine.Ui;

/// <summary>The appearance of a <see cref="DebugUi"/> control.</summary>
public sealed class DebugStyle
{
    /// <summary>The font size in pixels.</summary>
    public int FontSize { get; set; } = 13;
    /// <summary>The text colour.</summary>
    public Color Color { get; set; } = Color.White;
    /// <summary>The text alignment.</summary>
    public TextAnchor Anchor { get; set; }
    /// <summary>The texture behind the text; null for the control's default background.</summary>
    public Texture? Background { get; set; }
    /// <summary>Replaces <see cref="Background"/> while a button is pressed.</summary>
    public Texture? PressedBackground { get; set; }
}
