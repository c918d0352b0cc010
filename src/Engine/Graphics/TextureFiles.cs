using System.Text.Json;
using Engine.Assets;

namespace Engine.Graphics;

/// <summary>Reads .texture files: sampler settings plus either an image file or a file of raw texels.</summary>
internal static class TextureFiles
{
    public static DecodedTexture Decode(AssetFile file, JsonElement root)
    {
        file.ExpectOnly(root, "image", "filter", "wrap", "mipmaps", "texels", "width", "height", "format");
        bool mipmaps = root.TryGetProperty("mipmaps", out JsonElement has) && has.GetBoolean();
        Filter filter = Choose<Filter>(root, "filter");
        Wrap wrap = Choose<Wrap>(root, "wrap");
        if (root.TryGetProperty("image", out JsonElement image))
        {
            var (imageWidth, imageHeight, imageTexels) = ImageCodec.Decode(Read(file, image));
            return new(imageWidth, imageHeight, PixelFormat.Rgba8, imageTexels, mipmaps, filter, wrap);
        }

        int width = root.GetProperty("width").GetInt32(), height = root.GetProperty("height").GetInt32();
        PixelFormat format = Choose<PixelFormat>(root, "format");
        byte[] texels = Read(file, root.GetProperty("texels"));
        int wanted = width * height * GlFormat.Of(format).Bytes;
        if (texels.Length != wanted)
            throw new InvalidDataException($"{width} × {height} texels of {format} take {wanted} bytes, but there are {texels.Length}.");
        return new(width, height, format, texels, mipmaps, filter, wrap);
    }

    public static Texture Make(AssetFile file, DecodedTexture decoded)
    {
        var texture = new Texture(decoded.Width, decoded.Height, decoded.Format, decoded.Mipmaps) { Filter = decoded.Filter, Wrap = decoded.Wrap };
        texture.Replace(decoded.Texels);
        return texture;
    }

    private static byte[] Read(AssetFile file, JsonElement name) =>
        file.Read(name.GetString()!) ?? throw new FileNotFoundException($"{name.GetString()} is missing.");

    private static T Choose<T>(JsonElement root, string name) where T : struct, Enum =>
        root.TryGetProperty(name, out JsonElement value) ? Enum.Parse<T>(value.GetString()!, ignoreCase: true) : default;
}

internal sealed record DecodedTexture(int Width, int Height, PixelFormat Format, byte[] Texels, bool Mipmaps, Filter Filter, Wrap Wrap);
