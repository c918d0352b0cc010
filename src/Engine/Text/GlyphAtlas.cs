using Engine.Application;
using Engine.Graphics;
using Engine.Scene;
using SkiaSharp;

namespace Engine.Text;

/// <summary>One texture with all glyphs in use, each at the sizes it is drawn at. The texel at (0, 0) stays transparent.</summary>
internal sealed class GlyphAtlas
{
    private const int InitialSide = 1024, MaxSide = 4096;

    // In pixels. Larger glyphs are rasterized at this size and scaled up.
    private const float MaxGlyphSize = 256;

    private readonly Dictionary<Key, AtlasGlyph> glyphs = [];
    private readonly List<Row> rows = [];
    private SKBitmap canvas = new(new SKImageInfo(128, 128, SKColorType.Alpha8));
    private byte[] texels = [];
    private int top;
    private bool isReset;

    public GlyphAtlas() => Clear(InitialSide);

    /// <summary>Raised after the atlas was full and started over; texts laid out earlier have stale UVs.</summary>
    public event Action? WasReset;

    public Texture Texture { get; private set; } = null!;

    /// <summary>Looks up a glyph at a pixel size, rasterizing it on first use. <paramref name="quarters"/> is its subpixel offset in quarter pixels.</summary>
    public AtlasGlyph Find(FontFace face, ushort glyph, float pixels, TextStyle style, int quarters = 0)
    {
        float drawn = Math.Clamp(MathF.Round(pixels * 8) / 8, 1, MaxGlyphSize);
        var key = new Key(face.Id, glyph, style, drawn, quarters);
        if (!glyphs.TryGetValue(key, out AtlasGlyph place))
        {
            SKRectI area = face.Draw(glyph, drawn, style, quarters / 4f, ref canvas);
            place = area.IsEmpty ? default : Add(area);
            glyphs.Add(key, place);
        }

        if (pixels > MaxGlyphSize)
            place.Area = Scaled(place.Area, pixels / MaxGlyphSize);
        return place;
    }

    /// <summary>Raises <see cref="WasReset"/> if the atlas has overflowed. Call it once the current text is laid out.</summary>
    public void RaiseIfReset()
    {
        if (!isReset)
            return;
        isReset = false;
        Callbacks.Run(WasReset);
    }

    private static Rect Scaled(Rect area, float by) => new(area.X * by, area.Y * by, area.Width * by, area.Height * by);

    private AtlasGlyph Add(SKRectI area)
    {
        int x, y;
        while (!TryPlace(area.Width, area.Height, out x, out y))
        {
            // Too wide even for an empty atlas.
            if (Texture.Width == MaxSide && glyphs.Count == 0)
                return default;
            Clear(Math.Min(Texture.Width * 2, MaxSide));
            isReset = true;
        }

        int count = area.Width * area.Height;
        if (texels.Length < count)
            texels = new byte[count];
        ReadOnlySpan<byte> drawn = canvas.GetPixelSpan();
        for (int row = 0; row < area.Height; row++)
            drawn.Slice(row * canvas.RowBytes, area.Width).CopyTo(texels.AsSpan((area.Height - 1 - row) * area.Width));
        Texture.WritePart(new IntRect(x, y, area.Width, area.Height), texels.AsSpan(0, count));

        float texel = 1f / Texture.Width;
        return new AtlasGlyph
        {
            Area = new Rect(area.Left, -area.Bottom, area.Width, area.Height),
            Uv = new Vector4(x, y, x + area.Width, y + area.Height) * texel,
        };
    }

    private void Clear(int side)
    {
        if (Texture is { } old)
            EngineObject.DestroyNow(old);
        Texture = Texture.CreateAlphaOnly(side, side);
        Texture.Name = "Glyph atlas";
        glyphs.Clear();
        rows.Clear();
        // Start above the transparent texel at (0, 0).
        top = 2;
    }

    /// <summary>Shelf packing: glyphs of about the same height share a row.</summary>
    private bool TryPlace(int width, int height, out int x, out int y)
    {
        foreach (ref Row row in System.Runtime.InteropServices.CollectionsMarshal.AsSpan(rows))
        {
            if (height > row.Height || height * 4 < row.Height * 3 || row.Used + width > Texture.Width)
                continue;
            (x, y) = (row.Used, row.Bottom);
            row.Used += width;
            return true;
        }

        (x, y) = (0, top);
        if (top + height > Texture.Height || width > Texture.Width)
            return false;
        int rowHeight = Math.Min((height + 3) / 4 * 4, Texture.Height - top);
        rows.Add(new Row { Bottom = top, Height = rowHeight, Used = width });
        top += rowHeight;
        return true;
    }

    private readonly record struct Key(int Face, ushort Glyph, TextStyle Style, float Pixels, int Quarters);

    private struct Row
    {
        public int Bottom, Height, Used;
    }
}

/// <summary>A glyph's bounds and its UVs in the atlas.</summary>
internal struct AtlasGlyph
{
    /// <summary>In pixels from the pen position on the baseline; the width is 0 for an invisible glyph.</summary>
    public Rect Area;

    /// <summary>Left, bottom, right and top texture coordinates.</summary>
    public Vector4 Uv;
}
