using Engine.Graphics;

namespace Engine.Ui;

/// <summary>Shows a sprite.</summary>
public class SpriteImage : UiGraphic
{
    private Sprite? sprite;

    /// <summary>The sprite; without one the image is a solid rectangle.</summary>
    public Sprite? Sprite
    {
        get => sprite;
        set
        {
            if (ReferenceEquals(sprite, value))
                return;
            sprite = value;
            MarkVerticesDirty();
            MarkMaterialDirty();
        }
    }

    /// <inheritdoc/>
    public override void SetNativeSize()
    {
        if (sprite is null)
            return;
        Rectangle.AnchorMax = Rectangle.AnchorMin;
        Rectangle.SizeDifference = new(MathF.Round(sprite.Texels.Width), MathF.Round(sprite.Texels.Height));
    }

    private protected override Texture? OwnTexture => sprite?.Texture;

    /// <inheritdoc/>
    protected override void BuildMesh(VertexBuffer buffer)
    {
        ArgumentNullException.ThrowIfNull(buffer);
        buffer.AddArea(Rectangle.Rect, sprite?.Uv ?? new(0, 0, 1, 1), Color.To32());
    }
}
