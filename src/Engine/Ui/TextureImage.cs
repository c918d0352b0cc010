using Engine.Graphics;

namespace Engine.Ui;

/// <summary>Shows a texture, or a part of it.</summary>
public class TextureImage : UiGraphic
{
    /// <summary>The texture; without one the image is a plain area.</summary>
    public Texture? Texture { get; set; }
    /// <summary>The part that is shown, 0 to 1.</summary>
    public Rect Uv { get; set; } = new(0, 0, 1, 1);
}
