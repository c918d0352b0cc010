using Engine.Application;
using HarfBuzzSharp;
using SkiaSharp;

namespace Engine.Text;

/// <summary>A font file: what it has, how letters follow each other, and how they are drawn.</summary>
internal sealed class FontFace
{
    // In font sizes. The widest real glyphs, whole phrases in one ligature, reach about 10.
    private const int MaxGlyphWidth = 12, MaxGlyphHeight = 6;

    // Every letter keeps its own quad.
    private static readonly Feature[] noLigatures = [new(Tag.Parse("liga"), 0), new(Tag.Parse("clig"), 0)];
    private static int lastId;

    private readonly HarfBuzzSharp.Font shaping;
    private readonly SKFont drawing;
    private readonly SKStreamAsset file;
    private readonly float perUnit;
    private bool hasReportedDamage;

    public FontFace(SKTypeface typeface)
    {
        // Files are read on other threads.
        Id = Interlocked.Increment(ref lastId);
        drawing = new SKFont(typeface) { Edging = SKFontEdging.Antialias, Hinting = SKFontHinting.None, Subpixel = true };
        file = typeface.OpenStream(out int index) ?? throw new InvalidDataException($"The font {typeface.FamilyName} can't be read.");
        using var blob = new Blob(MemoryOf(ref file), file.Length, MemoryMode.ReadOnly);
        using var face = new Face(blob, index);
        shaping = new HarfBuzzSharp.Font(face);
        shaping.SetScale(face.UnitsPerEm, face.UnitsPerEm);
        perUnit = 1f / face.UnitsPerEm;
    }

    /// <summary>A number by which glyphs of different files are told apart.</summary>
    public int Id { get; }

    /// <summary>The letters of a file; throws when it is damaged.</summary>
    public static FontFace Read(byte[] bytes) =>
        new(SKTypeface.FromData(SKData.CreateCopy(bytes)) ?? throw new InvalidDataException("This is no font, or a damaged one."));

    public bool Has(int codePoint) => drawing.ContainsGlyph(codePoint);

    /// <summary>How far a letter moves the cursor on, in font sizes.</summary>
    public float Advance(int codePoint) => shaping.GetHorizontalGlyphAdvance(drawing.GetGlyph(codePoint)) * perUnit;

    /// <summary>Finds the glyphs of letters that stand together; lengths are font sizes, places count from the start of the run.</summary>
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

    /// <summary>Draws a glyph in white on a transparent bitmap, so far right of a whole pixel, and says where it lies: pixels from the cursor on the baseline, y down.</summary>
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
        // A transparent edge keeps the neighbours out when the picture is scaled.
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

/// <summary>A drawn letter or a part of one.</summary>
/// <param name="Face">The font that has it.</param>
/// <param name="Glyph">Its number there.</param>
/// <param name="Unit">The UTF-16 unit from which it comes.</param>
/// <param name="Advance">How far it moves the cursor on.</param>
/// <param name="Offset">How far it stands from the cursor.</param>
internal readonly record struct ShapedGlyph(FontFace Face, ushort Glyph, int Unit, float Advance, Vector2 Offset);
