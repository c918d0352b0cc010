using Engine.Graphics;

namespace Engine.Rendering;

/// <summary>A flat picture in the scene.</summary>
public sealed class DrawnSprite : Renderer
{
    /// <summary>What is drawn.</summary>
    public Sprite? Sprite { get; set; }
    /// <summary>What it is multiplied with.</summary>
    public Color Color { get; set; } = Color.White;
}
