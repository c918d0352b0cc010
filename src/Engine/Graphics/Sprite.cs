using Engine.Scene;

namespace Engine.Graphics;

/// <summary>A rectangle of a texture.</summary>
public sealed class Sprite : EngineObject
{
    /// <summary>A part in texels from the bottom left; the pivot is (0, 0) at its lower left corner and (1, 1) at the upper right one.</summary>
    public Sprite(Texture texture, Rect texels, Vector2 pivot, float pixelsPerUnit = 100)
    {
        ArgumentNullException.ThrowIfNull(texture);
        (Texture, Texels, Pivot, PixelsPerUnit) = (texture, texels, pivot, pixelsPerUnit);
        float width = texture.Width, height = texture.Height;
        Uv = new(texels.X / width, texels.Y / height, (texels.X + texels.Width) / width, (texels.Y + texels.Height) / height);
    }

    /// <summary>The whole texture.</summary>
    public Texture Texture { get; }
    /// <summary>Its part, in texels.</summary>
    public Rect Texels { get; }
    /// <summary>The point that stands where the object is.</summary>
    public Vector2 Pivot { get; }
    /// <summary>The part as uMin, vMin, uMax, vMax.</summary>
    public Vector4 Uv { get; }

    internal float PixelsPerUnit { get; }

    internal override EngineObject CopyAsset() => new Sprite(Texture, Texels, Pivot, PixelsPerUnit) { Name = Name + "(Clone)" };
}
