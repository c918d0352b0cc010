using System.Text.Json;
using SkiaSharp;

namespace Content.Pictures;

/// <summary>Draws the icons of icons.txt into one sprite sheet, white on transparent.</summary>
public static class IconSheet
{
    // The icons' paths use a grid of 24 × 24 units.
    private const int Size = 96, Columns = 8;
    private const float Scale = Size / 24f, LineWidth = 1.7f;

    /// <summary>Returns the PNG image and the .sprites file that references it.</summary>
    public static (byte[] Picture, string Sprites) Draw(string list, string pictureName)
    {
        string[][] icons =
            [.. list.Split('\n').Where(line => line.Contains(':') && line[0] != '#').Select(line => line.Split(':', 2, StringSplitOptions.TrimEntries))];
        int rows = (icons.Length + Columns - 1) / Columns;
        using var surface = SKSurface.Create(new SKImageInfo(Columns * Size, rows * Size, SKColorType.Rgba8888, SKAlphaType.Unpremul));
        using var paint = new SKPaint
        {
            IsAntialias = true,
            Color = SKColors.White,
            IsStroke = true,
            StrokeWidth = LineWidth,
            StrokeCap = SKStrokeCap.Round,
            StrokeJoin = SKStrokeJoin.Round,
        };
        var sprites = new Dictionary<string, float[]>();
        for (int i = 0; i < icons.Length; i++)
        {
            int x = i % Columns * Size, y = i / Columns * Size;
            using SKPath path = SKPath.ParseSvgPathData(icons[i][1]) ?? throw new FormatException($"The icon {icons[i][0]} has a broken path.");
            surface.Canvas.SetMatrix(SKMatrix.CreateScaleTranslation(Scale, Scale, x, y));
            surface.Canvas.DrawPath(path, paint);
            // Sprite rectangles have their origin at the bottom left.
            sprites.Add(icons[i][0], [x, (rows - 1 - i / Columns) * Size, Size, Size, 0.5f, 0.5f]);
        }

        using SKData file = surface.Snapshot().Encode(SKEncodedImageFormat.Png, 100);
        return (file.ToArray(), JsonSerializer.Serialize(new { texture = "@" + pictureName, sprites }));
    }
}
