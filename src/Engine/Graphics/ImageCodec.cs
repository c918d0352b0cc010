using SkiaSharp;

namespace Engine.Graphics;

/// <summary>Decodes and encodes image files. Texels are RGBA, bottom row first.</summary>
internal static class ImageCodec
{
    // The largest texture side of desktop GPUs.
    private const int MaxSide = 16384;

    // The best that the formats can do: deflate packs 1032 bytes of 1-bit pixels into one, and JPEG needs a bit for each 8 × 8 block.
    private const int MaxPngPixelsPerByte = 1032 * 8, MaxJpegPixelsPerByte = 64 * 8;

    // Formats such as GIF and WebP have no such bound. Beyond this size they are held to that of PNG.
    private const int AlwaysAllowedPixels = 1 << 20;

    /// <summary>Whether the native library for images and glyphs can be loaded.</summary>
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

    /// <summary>Decodes an image file, on any thread. Throws <see cref="InvalidDataException"/> when it is damaged or too large.</summary>
    /// <param name="upright">Whether to turn a photo as its camera was held. Textures of models are laid out for the file as it is.</param>
    public static unsafe (int Width, int Height, byte[] Texels) Decode(byte[] file, int maxPixels = Texture.MaxDecodedPixels, bool upright = false)
    {
        using SKData data = SKData.CreateCopy(file);
        using SKCodec codec = SKCodec.Create(data) ?? throw new InvalidDataException("The file is not an image, or it is damaged.");
        CheckSize(codec, file.Length, maxPixels);
        var info = new SKImageInfo(codec.Info.Width, codec.Info.Height, SKColorType.Rgba8888, SKAlphaType.Unpremul);
        byte[] texels = new byte[info.BytesSize];
        fixed (byte* first = texels)
        {
            SKCodecResult result = codec.GetPixels(info, (nint)first);
            if (result != SKCodecResult.Success)
                throw new InvalidDataException($"The image of {info.Width} × {info.Height} is damaged ({result}).");
            if (upright && codec.EncodedOrigin != SKEncodedOrigin.TopLeft)
            {
                // Unlike the codec, an image turns itself.
                using SKImage photo = SKImage.FromEncodedData(data);
                info = info.WithSize(photo.Width, photo.Height);
                photo.ReadPixels(info, (nint)first);
            }
        }

        FlipRows(texels, info.RowBytes);
        return (info.Width, info.Height, texels);
    }

    public static unsafe byte[] ToPng(int width, int height, byte[] texels)
    {
        byte[] rows = [.. texels];
        var info = new SKImageInfo(width, height, SKColorType.Rgba8888, SKAlphaType.Unpremul);
        FlipRows(rows, info.RowBytes);
        fixed (byte* first = rows)
        {
            using var map = new SKPixmap(info, (nint)first);
            using SKData file = map.Encode(SKPngEncoderOptions.Default)
                ?? throw new InvalidOperationException($"An image of {width} × {height} could not be written as PNG.");
            return file.ToArray();
        }
    }

    private static void CheckSize(SKCodec codec, long fileSize, int maxPixels)
    {
        int width = codec.Info.Width, height = codec.Info.Height;
        long pixels = (long)width * height;
        if (width > MaxSide || height > MaxSide || pixels > maxPixels)
            throw new InvalidDataException($"The image of {width} × {height} is too large: the limit is {maxPixels} pixels, and {MaxSide} a side.");
        long possiblePixels = codec.EncodedFormat switch
        {
            SKEncodedImageFormat.Png => fileSize * MaxPngPixelsPerByte,
            SKEncodedImageFormat.Jpeg => fileSize * MaxJpegPixelsPerByte,
            _ => Math.Max(AlwaysAllowedPixels, fileSize * MaxPngPixelsPerByte),
        };
        if (pixels > possiblePixels)
            throw new InvalidDataException($"The image is damaged: {fileSize} bytes can't hold {width} × {height} pixels.");
    }

    private static void FlipRows(byte[] texels, int rowBytes)
    {
        Span<byte> row = new byte[rowBytes];
        for (int low = 0, high = texels.Length - rowBytes; low < high; low += rowBytes, high -= rowBytes)
        {
            Span<byte> below = texels.AsSpan(low, rowBytes), above = texels.AsSpan(high, rowBytes);
            below.CopyTo(row);
            above.CopyTo(below);
            row.CopyTo(above);
        }
    }
}
