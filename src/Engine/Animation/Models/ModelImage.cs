using Engine.Graphics;

namespace Engine.Animation;

/// <summary>An embedded image of a <see cref="ModelFile"/>.</summary>
public sealed class ModelImage
{
    private readonly (int Width, int Height, byte[] Texels) pixels;
    private readonly Wrap wrap;

    internal ModelImage(string name, byte[] file, Wrap wrap)
    {
        Name = name;
        pixels = ImageCodec.Decode(file);
        this.wrap = wrap;
    }

    /// <summary>The part name by which content refers to this image's texture.</summary>
    public string Name { get; }

    internal Texture MakeTexture()
    {
        var texture = Texture.Of(pixels, mipmaps: true);
        texture.Wrap = wrap;
        return texture;
    }
}
