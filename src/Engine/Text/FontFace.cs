using Engine.Application;
using HarfBuzzSharp;
using SkiaSharp;

namespace Engine.Text;

/// <summary>A loaded font file: glyph coverage, text shaping and rasterization.</summary>
internal sealed class FontFace
{
    // In ems. The widest real glyphs, whole phrases in one ligature, reach about 10.
    private const int MaxGlyphWidth = 12, MaxGlyphHeight = 6;

    // Ligatures are off so that every character keeps its own quad.
    private static readonly Feature[] noLigatures = [new(Tag.Parse("liga"), 0), new(Tag.Parse("clig"), 0)];
    private static int lastId;

    private readonly HarfBuzzSharp.Font shaping;
    private readonly SKFont drawing;
    private readonly SKStreamAsset file;
    private readonly float perUnit;
    private bool hasReportedDamage;

    public FontFace(SKTypeface typeface)
    {
        // Font files are loaded on worker threads.
        Id = Interlocked.Increment(ref lastId);
        drawing = new SKFont(typeface) { Edging = SKFontEdging.Antialias, Hinting = SKFontHinting.None, Subpixel = true };
        file = typeface.OpenStream(out int index) ?? throw new InvalidDataException($"The font {typeface.FamilyName} can't be read.");
        using var blob = new Blob(MemoryOf(ref file), file.Length, MemoryMode.ReadOnly);
        using var face = new Face(blob, index);
        shaping = new HarfBuzzSharp.Font(face);
        shaping.SetScale(face.UnitsPerEm, face.UnitsPerEm);
        perUnit = 1f / face.UnitsPerEm;
    }

    /// <summary>Unique per face; keeps the glyphs of different fonts apart in the atlas.</summary>
    public int Id { get; }

    /// <summary>Parses a font file; throws <see cref="InvalidDataException"/> if it is damaged.</summary>
    public static FontFace Read(byte[] bytes) =>
        new(SKTypeface.FromData(SKData.CreateCopy(bytes)) ?? throw new InvalidDataException("The file is not a font, or it is damaged."));

    public bool Has(int codePoint) => drawing.ContainsGlyph(codePoint);

    /// <summary>The horizontal advance of a character, in ems.</summary>
    public float Advance(int codePoint) => shaping.GetHorizontalGlyphAdvance(drawing.GetGlyph(codePoint)) * perUnit;

    /// <summary>Shapes a run of text and appends its glyphs. Lengths are in ems; character indices are relative to the run.</summary>
    public void Shape(ReadOnlySpan<char> text, HarfBuzzSharp.Buffer buffer, List<ShapedGlyph> into)
    {
        buffer.ClearContents();
        buffer.ClusterLevel = ClusterLevel.MonotoneCharacters;
        buffer.AddUtf16(text);
        buffer.GuessSegmentProperties();
        buffer.Direction = Direction.LeftToRight;
        shaping.Shape(buffer, noLigatures);
        ReadOnlySpan<GlyphInfo> infos = buffer.GetGlyphInfoSpan();
        ReadOnlySpan<GlyphPosition> positions = buffer.GetGlyphPositionSpan();
        for (int i = 0; i < infos.Length; i++)
        {
            into.Add(new ShapedGlyph(this, (ushort)infos[i].Codepoint, (int)infos[i].Cluster,
                positions[i].XAdvance * perUnit, new Vector2(positions[i].XOffset, positions[i].YOffset) * perUnit));
        }
    }

    /// <summary>
    /// Rasterizes a glyph into an alpha bitmap, offset to the right by the subpixel <paramref name="shift"/>.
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
            canvas.Dispose();
            canvas = new SKBitmap(new SKImageInfo(side, side, SKColorType.Alpha8));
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

    private static nint MemoryOf(ref SKStreamAsset file)
    {
        nint memory = file.GetMemoryBase();
        if (memory != 0)
            return memory;
        byte[] bytes = new byte[file.Length];
        file.Read(bytes, bytes.Length);
        file.Dispose();
        file = new SKMemoryStream(bytes);
        return file.GetMemoryBase();
    }
}

/// <summary>A glyph produced by text shaping: a character, or part of one.</summary>
/// <param name="Face">The font that contains the glyph.</param>
/// <param name="Glyph">The glyph index in that font.</param>
/// <param name="Unit">The index of the UTF-16 code unit that produced the glyph.</param>
/// <param name="Advance">The horizontal advance.</param>
/// <param name="Offset">The offset from the pen position.</param>
internal readonly record struct ShapedGlyph(FontFace Face, ushort Glyph, int Unit, float Advance, Vector2 Offset);
