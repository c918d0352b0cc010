using System.Runtime.InteropServices;
using Engine.Application;
using HarfBuzzSharp;
using SkiaSharp;

namespace Engine.Text;

/// <summary>A loaded font file: glyph coverage, text shaping and rasterization.</summary>
internal sealed class FontFace
{
    // In ems. The widest real glyphs, whole phrases in one ligature, reach about 10.
    private const int MaxGlyphWidth = 12, MaxGlyphHeight = 6;

    private static readonly string[] colorTables = ["COLR", "CBDT", "sbix", "SVG "];

    // Ligatures are off so that every character keeps its own quad.
    private static readonly Feature[] noLigatures = [new(Tag.Parse("liga"), 0), new(Tag.Parse("clig"), 0)];
    private static int lastId;

    private readonly HarfBuzzSharp.Font shaping;
    private readonly SKFont drawing;
    private readonly float perUnit;
    private bool hasReportedDamage;

    public FontFace(SKTypeface typeface)
    {
        // Font files are loaded on worker threads.
        Id = Interlocked.Increment(ref lastId);
        drawing = new SKFont(typeface) { Edging = SKFontEdging.Antialias, Hinting = SKFontHinting.None, Subpixel = true };
        // Table by table: a font with coloured bitmaps can have hundreds of megabytes that shaping doesn't need.
        using var face = new Face((_, tag) => ReadTable(typeface, tag));
        shaping = new HarfBuzzSharp.Font(face);
        // Its own finalizer frees nothing, and Dispose would do nothing after it.
        GC.SuppressFinalize(shaping);
        shaping.SetScale(face.UnitsPerEm, face.UnitsPerEm);
        perUnit = 1f / face.UnitsPerEm;
        HasColors = Array.Exists(colorTables, table => typeface.GetTableSize(Tag.Parse(table)) > 0);
    }

    // The shaper and the glyph cache would each keep the whole font file in memory: 5 to 20 MB for a Chinese one.
    ~FontFace()
    {
        shaping?.Dispose();
        SKGraphics.PurgeFontCache();
    }

    /// <summary>A font without glyphs.</summary>
    public static FontFace Empty { get; } = new(SKTypeface.Empty);

    /// <summary>Unique per face; keeps the glyphs of different fonts apart in the atlas.</summary>
    public int Id { get; }

    /// <summary>Whether the font can have glyphs with colours of their own.</summary>
    public bool HasColors { get; }

    /// <summary>Parses a font file; throws <see cref="InvalidDataException"/> if it is damaged.</summary>
    public static FontFace Read(byte[] bytes) =>
        new(SKTypeface.FromData(SKData.CreateCopy(bytes)) ?? throw new InvalidDataException("The file is not a font, or it is damaged."));

    public bool Has(int codePoint) => drawing.ContainsGlyph(codePoint);

    /// <summary>The horizontal advance of a character, in ems.</summary>
    public float Advance(int codePoint) => shaping.GetHorizontalGlyphAdvance(drawing.GetGlyph(codePoint)) * perUnit;

    /// <summary>
    /// Shapes a run of text and appends its glyphs from left to right. Lengths are in ems; character indices count from the start of the text,
    /// whose other characters only affect how letters join at the run's ends.
    /// </summary>
    /// <param name="joins">Whether sequences of characters may become a single glyph, as emojis do.</param>
    public void Shape(ReadOnlySpan<char> text, Range run, bool isRightToLeft, bool joins, HarfBuzzSharp.Buffer buffer, List<ShapedGlyph> into)
    {
        var (start, length) = run.GetOffsetAndLength(text.Length);
        buffer.ClearContents();
        buffer.ClusterLevel = joins ? ClusterLevel.MonotoneGraphemes : ClusterLevel.MonotoneCharacters;
        buffer.AddUtf16(text, start, length);
        buffer.GuessSegmentProperties();
        buffer.Direction = isRightToLeft ? Direction.RightToLeft : Direction.LeftToRight;
        shaping.Shape(buffer, joins ? [] : noLigatures);
        ReadOnlySpan<GlyphInfo> infos = buffer.GetGlyphInfoSpan();
        ReadOnlySpan<GlyphPosition> positions = buffer.GetGlyphPositionSpan();
        for (int i = 0; i < infos.Length; i++)
        {
            into.Add(new ShapedGlyph(this, (ushort)infos[i].Codepoint, (int)infos[i].Cluster,
                positions[i].XAdvance * perUnit, new Vector2(positions[i].XOffset, positions[i].YOffset) * perUnit));
        }
    }

    /// <summary>
    /// Rasterizes a glyph into a bitmap, offset to the right by the subpixel <paramref name="shift"/>; what has no colour of its own becomes white.
    /// Returns its bounds in pixels from the pen position on the baseline, y down.
    /// </summary>
    public SKRectI Draw(ushort glyph, float pixels, TextStyle style, float shift, ref SKBitmap canvas)
    {
        drawing.Size = pixels;
        drawing.Embolden = style.HasFlag(TextStyle.Bold);
        drawing.SkewX = style.HasFlag(TextStyle.Italic) ? -0.2f : 0;
        Span<SKRect> bounds = stackalloc SKRect[1];
        drawing.GetGlyphWidths([glyph], [], bounds, null);
        if (bounds[0].IsEmpty)
            return default;
        if (bounds[0].Width > pixels * MaxGlyphWidth || bounds[0].Height > pixels * MaxGlyphHeight)
        {
            if (!hasReportedDamage)
                Log.Error($"The font \"{drawing.Typeface.FamilyName}\" is damaged: glyph {glyph} is far larger than the font size. Such glyphs are left out.");
            hasReportedDamage = true;
            return default;
        }

        bounds[0].Offset(shift, 0);
        // A transparent border keeps neighbouring atlas glyphs from bleeding in when the texture is filtered.
        var area = SKRectI.Inflate(SKRectI.Ceiling(bounds[0], outwards: true), 1, 1);
        if (canvas.Width < area.Width || canvas.Height < area.Height)
        {
            int side = (int)BitOperations.RoundUpToPowerOf2((uint)Math.Max(area.Width, area.Height));
            SKImageInfo info = canvas.Info;
            canvas.Dispose();
            canvas = new SKBitmap(info.WithSize(side, side));
        }

        canvas.Erase(SKColors.Transparent);
        using var painter = new SKCanvas(canvas);
        using var builder = new SKTextBlobBuilder();
        builder.AddPositionedRun([glyph], drawing, [new SKPoint(shift - area.Left, -area.Top)]);
        using SKTextBlob blob = builder.Build()!;
        using var paint = new SKPaint { Color = SKColors.White, IsAntialias = true };
        painter.DrawText(blob, 0, 0, paint);
        return area;
    }

    private static Blob? ReadTable(SKTypeface typeface, Tag tag)
    {
        int size = typeface.GetTableSize(tag);
        if (size <= 0)
            return null;
        nint memory = Marshal.AllocHGlobal(size);
        if (typeface.TryGetTableData(tag, 0, size, memory))
            return new Blob(memory, size, MemoryMode.ReadOnly, () => Marshal.FreeHGlobal(memory));
        Marshal.FreeHGlobal(memory);
        return null;
    }
}

/// <summary>A glyph produced by text shaping: a character, or part of one.</summary>
/// <param name="Face">The font that contains the glyph.</param>
/// <param name="Glyph">The glyph index in that font.</param>
/// <param name="Unit">The index of the UTF-16 code unit that produced the glyph.</param>
/// <param name="Advance">The horizontal advance.</param>
/// <param name="Offset">The offset from the pen position.</param>
internal readonly record struct ShapedGlyph(FontFace Face, ushort Glyph, int Unit, float Advance, Vector2 Offset);
