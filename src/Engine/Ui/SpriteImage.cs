using Engine.Graphics;

namespace Engine.Ui;

/// <summary>Shows a sprite.</summary>
public class SpriteImage : UiGraphic
{
    /// <summary>The sprite; without one the image is a plain area.</summary>
    public Sprite? Sprite { get; set; }
}
