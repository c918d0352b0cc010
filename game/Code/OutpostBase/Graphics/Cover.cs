namespace Outpost;

/// <summary>An image that fills its rectangle at its own aspect ratio and is cropped to fit.</summary>
public sealed class Cover : TextureImage
{
    /// <summary>The image's width divided by its height; null for that of its texture.</summary>
    public float? Ratio { get; set; }

    protected override void BuildMesh(VertexBuffer buffer)
    {
        Rect area = Rectangle.Rect;
        float proportion = area.Width / Math.Max(1, area.Height) / (Ratio ?? (float)MainTexture.Width / MainTexture.Height);
        float width = Math.Min(1, proportion), height = Math.Min(1, 1 / proportion);
        Uv = new((1 - width) / 2, (1 - height) / 2, width, height);
        base.BuildMesh(buffer);
    }
}
