using Engine.Scene;

namespace Engine.Graphics;

/// <summary>A rectangle of a texture.</summary>
public sealed class Sprite : EngineObject
{
    /// <summary>Creates a sprite, which doesn't own its texture.</summary>
    /// <param name="texels">The rectangle in texels, measured from the texture's bottom left corner.</param>
    /// <param name="pivot">From (0, 0) at the rectangle's bottom left corner to (1, 1) at its top right.</param>
    public Sprite(Texture texture, Rect texels, Vector2 pivot, float pixelsPerUnit = 100)
    {
        ArgumentNullException.ThrowIfNull(texture);
        Texture = texture;
        Texels = texels;
        Pivot = pivot;
        PixelsPerUnit = pixelsPerUnit;
        float width = texture.Width, height = texture.Height;
        Uv = new(texels.X / width, texels.Y / height, (texels.X + texels.Width) / width, (texels.Y + texels.Height) / height);
    }

    /// <summary>The texture that contains the sprite.</summary>
    public Texture Texture { get; }
    /// <summary>The sprite's rectangle in texels, measured from the bottom left.</summary>
    public Rect Texels { get; }
    /// <summary>The point placed at the object's position, from (0, 0) at the bottom left to (1, 1).</summary>
    public Vector2 Pivot { get; }
    /// <summary>The rectangle in texture coordinates: uMin, vMin, uMax, vMax.</summary>
    public Vector4 Uv { get; }

    internal float PixelsPerUnit { get; }

    internal override EngineObject CopyAsset() => new Sprite(Texture, Texels, Pivot, PixelsPerUnit) { Name = Name + "(Clone)" };
}
