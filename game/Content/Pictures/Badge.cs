using SkiaSharp;

namespace Content.Pictures;

/// <summary>Draws small coats of arms, as sample images for the dynamic atlas.</summary>
public static class Badge
{
    public const int Count = 72;

    // A page of the dynamic atlas holds 144 images of this many pixels: every badge and its gray copy.
    private const int Size = 96, BadgePixels = 160;

    private static readonly SKColor[] colors =
        [new(0xE5, 0x63, 0x6B), new(0xF2, 0xBC, 0x57), new(0x5C, 0xC9, 0x8A), new(0x5A, 0xA9, 0xE6), new(0xA9, 0x8B, 0xE8), new(0xF4, 0xF1, 0xE6)];

    /// <summary>One badge, as a PNG file.</summary>
    public static byte[] Draw(int number)
    {
        using var surface = SKSurface.Create(new SKImageInfo(BadgePixels, BadgePixels, SKColorType.Rgba8888, SKAlphaType.Unpremul));
        using SKPath shield = SKPath.ParseSvgPathData("M8 8 H88 V46 C88 70 68 84 48 92 C28 84 8 70 8 46 Z")!;
        using var fill = new SKPaint { IsAntialias = true, Color = colors[number % colors.Length] };
        using var edge = new SKPaint { IsAntialias = true, Color = new(0x1B, 0x20, 0x36), IsStroke = true, StrokeWidth = 5 };
        SKCanvas canvas = surface.Canvas;
        canvas.Scale((float)BadgePixels / Size);
        canvas.DrawPath(shield, fill);
        canvas.Save();
        canvas.ClipPath(shield, antialias: true);
        int series = number / colors.Length;
        fill.Color = colors[(number + 1 + series % (colors.Length - 1)) % colors.Length];
        switch (series % 4)
        {
            case 0:
                canvas.DrawRect(0, 36, Size, 22, fill);
                break;
            case 1:
                canvas.DrawRect(Size / 2, 0, Size / 2, Size, fill);
                break;
            case 2:
                canvas.DrawCircle(Size / 2, 46, 20, fill);
                break;
            default:
                canvas.RotateDegrees(45, Size / 2, 46);
                canvas.DrawRect(-20, 36, 140, 20, fill);
                break;
        }

        canvas.Restore();
        canvas.DrawPath(shield, edge);
        return Png(surface);
    }

    /// <summary>A soft point of light for particle effects, as a PNG file.</summary>
    public static byte[] Glow()
    {
        using var surface = SKSurface.Create(new SKImageInfo(Size, Size, SKColorType.Rgba8888, SKAlphaType.Unpremul));
        using var light =
            SKShader.CreateRadialGradient(new(Size / 2, Size / 2), Size / 2, [SKColors.White, SKColors.White.WithAlpha(0)], SKShaderTileMode.Clamp);
        using var paint = new SKPaint { Shader = light };
        surface.Canvas.DrawPaint(paint);
        return Png(surface);
    }

    private static byte[] Png(SKSurface surface)
    {
        using SKData file = surface.Snapshot().Encode(SKEncodedImageFormat.Png, 100);
        return file.ToArray();
    }
}
