using SkiaSharp;

namespace Content.Pictures;

/// <summary>Paints an outpost in the mountains. The image depends only on the time of day and the seed.</summary>
public static class Landscape
{
    private const int Width = 2048, Height = 1408, Ranges = 5;
    private const float Horizon = 0.62f;

    private static readonly SKColor window = new(0xFF, 0xC8, 0x6B);

    /// <param name="isLit">Whether light shines from the windows. It would catch the eye between the cards of a screen.</param>
    public static byte[] Paint(Daytime time, int seed, bool isLit = true)
    {
        using var surface = SKSurface.Create(new SKImageInfo(Width, Height));
        Paint(surface.Canvas, time, seed, isLit);
        return Encode(surface);
    }

    /// <summary>The same image out of focus and darkened, to stand behind panels.</summary>
    public static byte[] PaintBackdrop(Daytime time, int seed)
    {
        const int reduction = 8;
        using var surface = SKSurface.Create(new SKImageInfo(Width / reduction, Height / reduction));
        using var blur = SKImageFilter.CreateBlur(Width / 50f, Width / 50f, SKShaderTileMode.Clamp);
        using var shade = SKColorFilter.CreateBlendMode(new(0x0B, 0x10, 0x24, 0x60), SKBlendMode.SrcOver);
        using var paint = new SKPaint { ImageFilter = SKImageFilter.CreateColorFilter(shade, blur) };
        surface.Canvas.Scale(1f / reduction);
        surface.Canvas.SaveLayer(paint);
        Paint(surface.Canvas, time, seed, isLit: false);
        surface.Canvas.Restore();
        return Encode(surface);
    }

    private static void Paint(SKCanvas canvas, Daytime time, int seed, bool isLit)
    {
        PaintSky(canvas, time, new Random(seed));
        var random = new Random(seed);
        for (int range = 0; range < Ranges; range++)
        {
            float nearness = range / (Ranges - 1f);
            SKColor color = Mix(time.Haze, time.Ground, MathF.Pow(nearness, 0.8f));
            float[] ridge = Ridge(random, Height * (Horizon - 0.13f + 0.38f * nearness * nearness + 0.06f * nearness), Height * (0.15f - 0.09f * nearness));
            if (range == Ranges - 2)
                PaintTower(canvas, color, Width / 2f, ridge[Width / 2] + 12, isLit);
            PaintRange(canvas, ridge, color, Mix(color, time.Haze, 0.35f * (1 - nearness)));
            if (range == Ranges - 1)
                PaintForest(canvas, ridge, color, random);
        }
    }

    private static byte[] Encode(SKSurface surface)
    {
        using SKImage image = surface.Snapshot();
        using SKData file = image.Encode(SKEncodedImageFormat.Jpeg, 88);
        return file.ToArray();
    }

    private static void PaintSky(SKCanvas canvas, Daytime time, Random random)
    {
        float horizon = Height * Horizon;
        using var paint = new SKPaint { IsAntialias = true, IsDither = true };
        paint.Shader = SKShader.CreateLinearGradient(new(0, 0), new(0, horizon), time.Sky, SKShaderTileMode.Clamp);
        canvas.DrawRect(0, 0, Width, Height, paint);

        paint.Shader = null;
        for (int i = 0; i < time.Stars; i++)
        {
            float y = MathF.Pow(random.NextSingle(), 1.6f) * horizon * 0.9f;
            paint.Color = SKColors.White.WithAlpha((byte)(200 * (1 - y / horizon) * random.NextSingle() + 25));
            canvas.DrawCircle(random.NextSingle() * Width, y, 0.7f + 1.5f * MathF.Pow(random.NextSingle(), 4), paint);
        }

        var light = new SKPoint(Width * 0.64f, horizon * (1 - time.LightHeight));
        paint.Shader = SKShader.CreateRadialGradient(light, Height * 0.5f, [time.Light.WithAlpha(110), time.Light.WithAlpha(0)], SKShaderTileMode.Clamp);
        canvas.DrawRect(0, 0, Width, Height, paint);
        paint.Shader = null;
        paint.Color = time.Light;
        canvas.DrawCircle(light, Height * 0.04f, paint);
    }

    /// <summary>The height profile of a mountain range, from octaves of ridged noise.</summary>
    private static float[] Ridge(Random random, float middle, float roughness)
    {
        var heights = new float[Width + 1];
        Array.Fill(heights, middle);
        for (int octave = 0; octave < 8; octave++)
        {
            float length = Width / (2.2f * MathF.Pow(2, octave)), strength = roughness * MathF.Pow(0.52f, octave), shift = random.NextSingle() * 1000;
            for (int x = 0; x <= Width; x++)
                heights[x] += strength * (1 - 2 * MathF.Abs(Noise(x / length + shift)));
        }

        return heights;
    }

    private static float Noise(float x)
    {
        int cell = (int)MathF.Floor(x);
        float t = x - cell;
        t = t * t * (3 - 2 * t);
        return Value(cell) + (Value(cell + 1) - Value(cell)) * t;

        static float Value(int n)
        {
            uint hash = (uint)n * 2654435761u;
            hash = (hash ^ hash >> 15) * 2246822519u;
            return (hash >> 8) / (float)(1 << 23) - 1;
        }
    }

    private static void PaintRange(SKCanvas canvas, float[] ridge, SKColor top, SKColor foot)
    {
        using var paint = new SKPaint { IsAntialias = true, IsDither = true };
        float start = ridge.Min();
        paint.Shader = SKShader.CreateLinearGradient(new(0, start), new(0, start + Height * 0.3f), [top, foot], SKShaderTileMode.Clamp);
        Fill(canvas, paint, [new(0, Height), .. ridge.Select((y, x) => new SKPoint(x, y)), new(Width, Height)]);
    }

    private static void PaintForest(SKCanvas canvas, float[] ridge, SKColor color, Random random)
    {
        using var paint = new SKPaint { IsAntialias = true, Color = color };
        for (float x = -10; x < Width + 10; x += 9 + random.NextSingle() * 15)
        {
            float height = 34 + random.NextSingle() * 62, foot = ridge[Math.Clamp((int)x, 0, Width)] + 8;
            for (int tier = 0; tier < 4; tier++)
            {
                float top = foot - height * (0.22f * tier + 0.34f), bottom = foot - height * 0.2f * tier, half = height * (0.2f - 0.038f * tier);
                Fill(canvas, paint, [new(x, top), new(x + half, bottom), new(x - half, bottom)]);
            }
        }
    }

    private static void PaintTower(SKCanvas canvas, SKColor color, float x, float foot, bool isLit)
    {
        using var paint = new SKPaint { IsAntialias = true, Color = color };
        (float Left, float Width, float Height)[] parts = [(-150, 70, 120), (-88, 176, 96), (-38, 76, 250), (82, 58, 165)];
        foreach (var (left, width, height) in parts)
        {
            canvas.DrawRect(x + left, foot - height, width, height + 40, paint);
            // Battlements, a little wider than the wall.
            canvas.DrawRect(x + left - 6, foot - height - 10, width + 12, 16, paint);
            float merlon = (width + 12) / 7;
            for (int i = 0; i < 7; i += 2)
                canvas.DrawRect(x + left - 6 + i * merlon, foot - height - 24, merlon, 16, paint);
        }

        canvas.DrawRect(x - 2, foot - 332, 4, 70, paint);
        Fill(canvas, paint, [new(x, foot - 330), new(x + 46, foot - 316), new(x, foot - 300)]);

        if (!isLit)
            return;
        using var glow = new SKPaint { IsAntialias = true, Color = window.WithAlpha(120), MaskFilter = SKMaskFilter.CreateBlur(SKBlurStyle.Normal, 9) };
        paint.Color = window;
        foreach (var (dx, dy) in ((float, float)[])[(-6, 212), (-6, 150), (-120, 82), (-60, 52), (44, 52), (105, 118)])
        {
            var area = SKRect.Create(x + dx, foot - dy, 12, 22);
            canvas.DrawRoundRect(area, 6, 6, glow);
            canvas.DrawRoundRect(area, 6, 6, paint);
        }
    }

    private static void Fill(SKCanvas canvas, SKPaint paint, SKPoint[] corners)
    {
        using var builder = new SKPathBuilder();
        builder.AddPoly(corners, true);
        using SKPath path = builder.Detach();
        canvas.DrawPath(path, paint);
    }

    private static SKColor Mix(SKColor a, SKColor b, float t) => new(
        (byte)(a.Red + (b.Red - a.Red) * t), (byte)(a.Green + (b.Green - a.Green) * t), (byte)(a.Blue + (b.Blue - a.Blue) * t));
}
