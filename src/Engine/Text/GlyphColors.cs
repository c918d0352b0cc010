using System.Runtime.InteropServices;
using SkiaSharp;

namespace Engine.Text;

/// <summary>Converts rasterized glyphs to the texels of the atlas, whose rows run from the bottom up.</summary>
internal static class GlyphColors
{
    /// <summary>Whether a glyph that was drawn in white has other colours.</summary>
    public static bool IsColored(SKBitmap drawn, SKSizeI size)
    {
        ReadOnlySpan<Color32> pixels = MemoryMarshal.Cast<byte, Color32>(drawn.GetPixelSpan());
        for (int y = 0; y < size.Height; y++)
        {
            foreach (Color32 pixel in pixels.Slice(y * drawn.Width, size.Width))
            {
                if (pixel.R < pixel.A || pixel.G < pixel.A || pixel.B < pixel.A)
                    return true;
            }
        }

        return false;
    }

    /// <summary>Writes the glyph's alpha, or white with that alpha or its own colours if there is room for four bytes a texel.</summary>
    public static void Copy(SKBitmap drawn, SKSizeI size, Span<byte> texels, bool isColored)
    {
        bool hasColors = texels.Length > size.Width * size.Height, isAlphaOnly = drawn.ColorType == SKColorType.Alpha8;
        ReadOnlySpan<byte> source = drawn.GetPixelSpan();
        for (int y = 0; y < size.Height; y++)
        {
            int start = (size.Height - 1 - y) * size.Width;
            ReadOnlySpan<byte> row = source.Slice(y * drawn.RowBytes, size.Width * drawn.BytesPerPixel);
            if (isAlphaOnly && !hasColors)
            {
                row.CopyTo(texels[start..]);
                continue;
            }

            for (int x = 0; x < size.Width; x++)
            {
                Color32 pixel = isAlphaOnly ? new(255, 255, 255, row[x]) : MemoryMarshal.Cast<byte, Color32>(row)[x];
                if (hasColors)
                    MemoryMarshal.Cast<byte, Color32>(texels)[start + x] = isColored ? WithoutAlpha(pixel) : new(255, 255, 255, pixel.A);
                else
                    texels[start + x] = pixel.A;
            }
        }

        if (isColored)
            ExtendEdges(MemoryMarshal.Cast<byte, Color32>(texels), size.Width);
    }

    /// <summary>Reverses the multiplication by alpha, which the UI's blending does again.</summary>
    private static Color32 WithoutAlpha(Color32 pixel) => pixel.A == 0 ? default
        : new((byte)(pixel.R * 255 / pixel.A), (byte)(pixel.G * 255 / pixel.A), (byte)(pixel.B * 255 / pixel.A), pixel.A);

    /// <summary>Gives transparent texels the colour of a visible neighbour, since filtering would blend in their black.</summary>
    private static void ExtendEdges(Span<Color32> texels, int width)
    {
        ReadOnlySpan<int> neighbours = [-1, 1, -width, width, -width - 1, -width + 1, width - 1, width + 1];
        for (int i = 0; i < texels.Length; i++)
        {
            if (texels[i].A != 0)
                continue;
            foreach (int step in neighbours)
            {
                if (i + step >= 0 && i + step < texels.Length && texels[i + step].A != 0)
                {
                    texels[i] = texels[i + step] with { A = 0 };
                    break;
                }
            }
        }
    }
}
