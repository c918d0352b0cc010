using System.Numerics;
using SkiaSharp;

namespace Content.World;

/// <summary>The two textures of the ground shader, as PNG files.</summary>
internal static class GroundTextures
{
    private const int DetailSize = 128;

    /// <summary>Red and green are the distances to shore and road, which keep both edges sharp at any zoom; blue is how wooded the ground is.</summary>
    public static byte[] Map(Island island) => Png(DistanceField.Resolution, (column, row) =>
    {
        Vector2 point = DistanceField.CenterOf(column, row);
        float land = island.Land(point);
        return new(0.5f + land / 32, 0.5f + island.Roads[point] / 8, land > 0 ? 0.5f + Island.Forest(point) / 3 : 0);
    });

    /// <summary>Tileable mottling for grass and waves.</summary>
    public static byte[] Detail() => Png(DetailSize, static (column, row) =>
    {
        // Cross-fading four shifted copies makes opposite edges meet.
        Vector2 uv = new Vector2(column, row) / DetailSize;
        float Copy(int x, int y) => Noise.At((uv - new Vector2(x, y)) * 9, seed: 7, octaves: 3) * MathF.Sqrt(Math.Abs((1 - x - uv.X) * (1 - y - uv.Y)));
        return new(0.5f + (Copy(0, 0) + Copy(1, 0) + Copy(0, 1) + Copy(1, 1)) * 0.4f);
    });

    private static byte[] Png(int size, Func<int, int, Vector3> colorAt)
    {
        var pixels = new SKColor[size * size];
        Parallel.For(0, size, row =>
        {
            for (int column = 0; column < size; column++)
            {
                Vector3 color = Vector3.Clamp(colorAt(column, row), Vector3.Zero, Vector3.One) * 255;
                pixels[(size - 1 - row) * size + column] = new((byte)color.X, (byte)color.Y, (byte)color.Z);
            }
        });
        using var bitmap = new SKBitmap(size, size, isOpaque: true) { Pixels = pixels };
        using SKData file = bitmap.Encode(SKEncodedImageFormat.Png, 100);
        return file.ToArray();
    }
}
