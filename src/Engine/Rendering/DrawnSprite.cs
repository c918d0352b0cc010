using Engine.Application;
using Engine.Graphics;
using Engine.Scene;

namespace Engine.Rendering;

/// <summary>Renders a sprite as a quad in the object's xy plane.</summary>
public sealed class DrawnSprite : Renderer
{
    private static readonly VertexLayout layout = new(24,
        new(VertexAttribute.Position, VertexFormat.Float3, 0),
        new(VertexAttribute.Uv0, VertexFormat.Float2, 12),
        new(VertexAttribute.Color, VertexFormat.Color32, 20));

    private Geometry? geometry;
    private (Sprite? Sprite, Color32 Color) written;

    public Sprite? Sprite { get; set; }
    /// <summary>The tint that the sprite is multiplied by.</summary>
    public Color Color { get; set; } = Color.White;

    private protected override Box? LocalBounds => Sprite.OrNull() is { } sprite ? Box.Between(new(Low(sprite), 0), new(High(sprite), 0)) : null;

    internal override Material? MaterialAt(int i) => base.MaterialAt(i) is { } own ? own : Module<GraphicsState>.Current.MaterialOf("UI/Unlit/Transparent");

    internal override bool TryGetDrawItem(in CameraView view, out DrawItem item)
    {
        if (Sprite.OrNull() is not { } sprite || sprite.Texture == null)
        {
            item = default;
            return false;
        }

        Write(sprite, Color.To32());
        item = new() { Geometry = geometry!, Material = null!, IndexCount = 6, Matrix = Transform.LocalToWorld, MainTexture = sprite.Texture };
        return true;
    }

    internal override void Ended() => geometry?.Dispose();

    private static Vector2 Low(Sprite sprite) => -sprite.Pivot * Size(sprite);

    private static Vector2 High(Sprite sprite) => (Vector2.One - sprite.Pivot) * Size(sprite);

    private static Vector2 Size(Sprite sprite) => new Vector2(sprite.Texels.Width, sprite.Texels.Height) / sprite.PixelsPerUnit;

    private void Write(Sprite sprite, Color32 color)
    {
        if (geometry == null)
        {
            geometry = new(layout);
            geometry.WriteIndices(0, [0, 1, 2, 0, 2, 3]);
        }
        else if (written == (sprite, color))
        {
            return;
        }

        written = (sprite, color);
        Vector2 low = Low(sprite), high = High(sprite);
        Vector4 uv = sprite.Uv;
        geometry.WriteVertices<Vertex>(0, [
            new(new(low, 0), new(uv.X, uv.Y), color),
            new(new(low.X, high.Y, 0), new(uv.X, uv.W), color),
            new(new(high, 0), new(uv.Z, uv.W), color),
            new(new(high.X, low.Y, 0), new(uv.Z, uv.Y), color)]);
    }

    private readonly record struct Vertex(Vector3 Position, Vector2 Uv, Color32 Color);
}
