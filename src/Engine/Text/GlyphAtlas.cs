using Engine.Application;
using Engine.Graphics;
using Engine.Scene;
using SkiaSharp;

namespace Engine.Text;

/// <summary>
/// One texture with all glyphs in use, each at the sizes it is drawn at. The texel at (0, 0) stays transparent.
/// It has one byte per texel until the first coloured glyph.
/// </summary>
internal sealed class GlyphAtlas
{
    private const int InitialSide = 1024, MaxSide = 4096;

    // The largest side with colours that takes no more memory than the largest without.
    private const int MaxUsualColorSide = MaxSide / 2;

    // In pixels. Larger glyphs are rasterized at this size and scaled up. Coloured ones are mostly bitmaps of about this size.
    private const float MaxGlyphSize = 256, MaxColorGlyphSize = 128;

    private readonly Dictionary<Key, AtlasGlyph> glyphs = [];
    private readonly List<Row> rows = [];
    private SKBitmap canvas = new(new SKImageInfo(128, 128, SKColorType.Alpha8));
    private SKBitmap colorCanvas = new(new SKImageInfo(128, 128, SKColorType.Rgba8888, SKAlphaType.Premul));
    private byte[] texels = [];
    private int top, resetFrame = -1;
    private bool isReset;

    public GlyphAtlas() => Clear(InitialSide, hasColors: false);

    /// <summary>Raised after the atlas was full and started over; texts laid out earlier have stale UVs.</summary>
    public event Action? WasReset;

    public Texture Texture { get; private set; } = null!;

    private bool HasColors => !Texture.IsAlphaOnly;

    /// <summary>Looks up a glyph at a pixel size, rasterizing it on first use. <paramref name="quarters"/> is its subpixel offset in quarter pixels.</summary>
    public AtlasGlyph Find(FontFace face, ushort glyph, float pixels, TextStyle style, int quarters = 0)
    {
        float largest = face.HasColors ? MaxColorGlyphSize : MaxGlyphSize, drawn = Math.Clamp(MathF.Round(pixels * 8) / 8, 1, largest);
        // Bitmaps can't be thickened.
        if (face.HasColors)
            style &= ~TextStyle.Bold;
        var key = new Key(face.Id, glyph, style, drawn, quarters);
        if (!glyphs.TryGetValue(key, out AtlasGlyph place))
        {
            place = Draw(face, key);
            glyphs.Add(key, place);
        }

        if (pixels > largest)
            place.Area = Scaled(place.Area, pixels / largest);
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

    private AtlasGlyph Draw(FontFace face, in Key key)
    {
        ref SKBitmap drawn = ref face.HasColors ? ref colorCanvas : ref canvas;
        SKRectI area = face.Draw(key.Glyph, key.Pixels, key.Style, key.Quarters / 4f, ref drawn);
        if (area.IsEmpty)
            return default;
        bool isColored = face.HasColors && GlyphColors.IsColored(drawn, area.Size);
        if (isColored && !HasColors)
            Reset(Texture.Width, hasColors: true);

        int x, y;
        while (!TryPlace(area.Width, area.Height, out x, out y))
        {
            // Too wide even for an empty atlas.
            if (Texture.Width == MaxSide && glyphs.Count == 0)
                return default;
            Reset(NextSide(), HasColors);
        }

        int size = area.Width * area.Height * (HasColors ? 4 : 1);
        if (texels.Length < size)
            texels = new byte[size];
        GlyphColors.Copy(drawn, area.Size, texels.AsSpan(0, size), isColored);
        Texture.WritePart(new IntRect(x, y, area.Width, area.Height), texels.AsSpan(0, size));

        float texel = 1f / Texture.Width;
        return new AtlasGlyph
        {
            Area = new Rect(area.Left, -area.Bottom, area.Width, area.Height),
            Uv = new Vector4(x, y, x + area.Width, y + area.Height) * texel,
            IsColored = isColored,
        };
    }

    /// <summary>Twice the side. With colours the last step, to 64 MB, is only taken if the texts in use overflow the atlas again right after a reset.</summary>
    private int NextSide() =>
        HasColors && Texture.Width == MaxUsualColorSide && Time.Frame - resetFrame > 1 ? Texture.Width : Math.Min(Texture.Width * 2, MaxSide);

    private void Reset(int side, bool hasColors)
    {
        Clear(side, hasColors);
        resetFrame = Time.Frame;
        isReset = true;
    }

    private void Clear(int side, bool hasColors)
    {
        if (Texture is { } old)
            EngineObject.DestroyNow(old);
        Texture = hasColors ? new Texture(side, side) : Texture.CreateAlphaOnly(side, side);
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

    /// <summary>Whether the glyph has colours of its own instead of the text's.</summary>
    public bool IsColored;
}
