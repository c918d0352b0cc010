using SkiaSharp;

namespace Engine.Graphics;

/// <summary>Picture files, read and written; texels run from the bottom row up.</summary>
internal static class Pictures
{
    /// <summary>Whether the library for pictures and glyphs can be loaded.</summary>
    public static bool IsAvailable
    {
        get
        {
            try
            {
                return SKImageInfo.PlatformColorType != SKColorType.Unknown;
            }
            catch (Exception e) when (e is TypeInitializationException or DllNotFoundException)
            {
                return false;
            }
        }
    }

    /// <summary>The texels of a picture file; throws when it is damaged. On any thread.</summary>
    public static unsafe (int Width, int Height, byte[] Texels) Decode(byte[] file)
    {
        using SKData data = SKData.CreateCopy(file);
        using SKCodec codec = SKCodec.Create(data) ?? throw new InvalidDataException("This is no picture, or a damaged one.");
        var info = new SKImageInfo(codec.Info.Width, codec.Info.Height, SKColorType.Rgba8888, SKAlphaType.Unpremul);
        byte[] texels = new byte[info.BytesSize];
        fixed (byte* first = texels)
        {
            SKCodecResult result = codec.GetPixels(info, (nint)first);
            if (result != SKCodecResult.Success)
                throw new InvalidDataException($"The picture of {info.Width} × {info.Height} is damaged ({result}).");
        }

        Flip(texels, info.RowBytes);
        return (info.Width, info.Height, texels);
    }

    public static unsafe byte[] ToPng(int width, int height, byte[] texels)
    {
        byte[] rows = [.. texels];
        var info = new SKImageInfo(width, height, SKColorType.Rgba8888, SKAlphaType.Unpremul);
        Flip(rows, info.RowBytes);
        fixed (byte* first = rows)
        {
            using var map = new SKPixmap(info, (nint)first);
            using SKData file = map.Encode(SKPngEncoderOptions.Default)
                ?? throw new InvalidOperationException($"A picture of {width} × {height} could not be written as PNG.");
            return file.ToArray();
        }
    }

    private static void Flip(byte[] texels, int rowBytes)
    {
        Span<byte> kept = new byte[rowBytes];
        for (int low = 0, high = texels.Length - rowBytes; low < high; low += rowBytes, high -= rowBytes)
        {
            Span<byte> below = texels.AsSpan(low, rowBytes), above = texels.AsSpan(high, rowBytes);
            below.CopyTo(kept);
            above.CopyTo(below);
            kept.CopyTo(above);
        }
    }
}
