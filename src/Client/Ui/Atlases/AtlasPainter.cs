using Engine.Application;
using Engine.Graphics;
using Engine.Scene;
using QUON.Common.IconAtlas;

namespace QUON.Common;

/// <summary>Draws textures into a region of an atlas, leaving the rest untouched.</summary>
internal static class AtlasPainter
{
    private static readonly int drawRect = Shader.Property("_DrawRect"), isGrayId = Shader.Property("_IsGray");

    private static Material? material;
    private static Texture? transparent;

    static AtlasPainter() => App.Ended += static () => (material, transparent) = (null, null);

    private static Material? Material => material.OrNull()
        ?? (material = Shader.Find(RenderTextureAtlas.icon_render_shader_name) is { } shader ? new Material(shader) : null);

    /// <summary>A fully transparent texture.</summary>
    public static Texture Transparent => transparent.OrNull() ?? (transparent = new Texture(2, 2));

    /// <summary>Draws a texture into a region of the atlas, given in UV coordinates.</summary>
    public static void Draw(Texture source, TargetTexture atlas, Rect area, bool isGray)
    {
        if (Material is not { } brush)
            return;
        brush.Set(drawRect, new Vector4(area.X, area.Y, area.X + area.Width, area.Y + area.Height));
        brush.Set(isGrayId, isGray ? 1f : 0f);
        Drawing.Blit(source, atlas, brush);
    }

    public static void Clear(TargetTexture atlas, Rect area) => Draw(Transparent, atlas, area, isGray: false);

    public static void Clear(TargetTexture atlas) => Clear(atlas, new Rect(0, 0, 1, 1));
}
