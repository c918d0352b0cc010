using Engine.Graphics;

namespace Engine.Ui;

/// <summary>Shows a texture, or a part of it.</summary>
public class TextureImage : UiGraphic
{
    private Texture? texture;
    private Rect uv = new(0, 0, 1, 1);

    /// <summary>The texture; without one the image is a solid rectangle.</summary>
    public Texture? Texture
    {
        get => texture;
        set
        {
            if (ReferenceEquals(texture, value))
                return;
            texture = value;
            MarkVerticesDirty();
            MarkMaterialDirty();
        }
    }

    /// <summary>The part of the texture to show, in UV coordinates.</summary>
    public Rect Uv
    {
        get => uv;
        set
        {
            if (uv == value)
                return;
            uv = value;
            MarkVerticesDirty();
        }
    }

    /// <inheritdoc/>
    public override void SetNativeSize()
    {
        Texture shown = MainTexture;
        Rectangle.AnchorMax = Rectangle.AnchorMin;
        Rectangle.SizeDifference = new(MathF.Round(shown.Width * uv.Width), MathF.Round(shown.Height * uv.Height));
    }

    private protected override Texture? OwnTexture => texture;

    /// <inheritdoc/>
    protected override void BuildMesh(VertexBuffer buffer)
    {
        ArgumentNullException.ThrowIfNull(buffer);
        buffer.AddArea(Rectangle.Rect, new(uv.X, uv.Y, uv.X + uv.Width, uv.Y + uv.Height), Color.To32());
    }
}
