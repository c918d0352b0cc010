using SkiaSharp;

namespace Content.Pictures;

/// <summary>The colours of a landscape at some time of the day.</summary>
/// <param name="Sky">From the top of the sky down to the horizon.</param>
/// <param name="Haze">The colour into which far mountains fade.</param>
/// <param name="Ground">The colour of the nearest hills.</param>
/// <param name="Light">The moon or the sun.</param>
/// <param name="LightHeight">How high it stands, 0 at the horizon and 1 at the top.</param>
/// <param name="Stars">How many stars there are.</param>
public sealed record Daytime(SKColor[] Sky, SKColor Haze, SKColor Ground, SKColor Light, float LightHeight, int Stars)
{
    public static readonly Daytime Night = new(
        [new(0x0B, 0x10, 0x2A), new(0x1D, 0x27, 0x55), new(0x45, 0x3F, 0x80), new(0x8C, 0x5D, 0x92)],
        new(0x5C, 0x4F, 0x8C), new(0x0A, 0x0E, 0x22), new(0xF7, 0xF0, 0xD8), 0.72f, 420);

    public static readonly Daytime Dawn = new(
        [new(0x23, 0x3B, 0x73), new(0x5E, 0x6F, 0xA8), new(0xD9, 0x8F, 0x83), new(0xFB, 0xC9, 0x7F)],
        new(0xC8, 0x8A, 0x88), new(0x17, 0x1F, 0x3B), new(0xFF, 0xF0, 0xC4), 0.2f, 40);

    public static readonly Daytime Noon = new(
        [new(0x2F, 0x76, 0xB8), new(0x5F, 0xA6, 0xD6), new(0x9C, 0xCF, 0xE6), new(0xDD, 0xEF, 0xEE)],
        new(0xA4, 0xC6, 0xD3), new(0x1E, 0x45, 0x45), new(0xFF, 0xFB, 0xE6), 0.78f, 0);
}
