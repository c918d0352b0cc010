/*
 * Maps file extensions to the functions that turn them into graphics assets. Images are registered
 * in two steps, first decoding bytes to texels and then making the texture; sprite sheets,
 * materials and shader variants are built directly from their JSON root.
 */
using System.Text.Json;
using Engine.Assets;

namespace Engine.Graphics;

/// <summary>Registers the asset readers for textures, sprites, shaders and materials.</summary>
internal static class GraphicsAssets
{
    public static void Register(AssetKinds kinds)
    {
        foreach (string extension in (ReadOnlySpan<string>)[".png", ".jpg", ".jpeg"])
            kinds.Add(extension, static file => ImageCodec.Decode(file.Bytes), static (_, image) => Texture.Of(image));
        kinds.AddDocument(".texture", TextureFiles.Decode, TextureFiles.Make);
        kinds.AddDocument(".sprites", Sprites);
        kinds.AddDocument(".shader", ShaderFiles.Decode, ShaderFiles.Make);
        kinds.AddDocument(".material", MaterialFiles.Make);
        // Each entry of "variants" is read like a material document, so it follows the same rules
        // as a ".material" file.
        kinds.AddDocument(".shadervariants", static (file, root) =>
            new ShaderWarmUp([.. root.GetProperty("variants").EnumerateArray().Select(variant => MaterialFiles.Make(file, variant))]));
    }

    private static SpriteSheet Sprites(AssetFile file, JsonElement root)
    {
        Texture texture = file.Refer<Texture>(root.GetProperty("texture").GetString()!) ?? throw new InvalidDataException("Its texture is missing.");
        var sprites = new List<Sprite>();
        foreach (JsonProperty entry in root.GetProperty("sprites").EnumerateObject())
        {
            float[] n = [.. entry.Value.EnumerateArray().Select(static number => number.GetSingle())];
            if (n.Length < 4)
                throw new InvalidDataException($"The sprite \"{entry.Name}\" needs x, y, width and height, then perhaps a pivot.");
            // The pivot needs both numbers: [0, 0, 32, 32] gets the centre, and so does a list of
            // five, whose last number is ignored.
            var sprite = new Sprite(texture, new(n[0], n[1], n[2], n[3]), n.Length < 6 ? new(0.5f, 0.5f) : new(n[4], n[5])) { Name = entry.Name };
            sprites.Add(sprite);
            file.AddPart(entry.Name, sprite);
        }

        return new([.. sprites]);
    }
}
