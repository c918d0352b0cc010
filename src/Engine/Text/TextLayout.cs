using System.Runtime.InteropServices;
using System.Text;
using Engine.Scene;

namespace Engine.Text;

/// <summary>Interprets a text's markup and breaks it into lines. All texts share one instance, whose lists hold the latest result.</summary>
internal sealed class TextLayout(FontLibrary fonts)
{
    /// <summary>The line pitch in ems. Fixed for all fonts, so that a text takes the same height on every machine.</summary>
    public const float LineHeight = 1.2f;

    /// <summary>From the top of a line to its baseline, in ems; chosen to centre capitals and Chinese characters vertically.</summary>
    public const float Baseline = 0.86f;

    // Rounding can make a sum of glyph widths slightly exceed the width that was measured for the same text.
    private const float Tolerance = 0.01f;

    private readonly TextShaper shaper = new(fonts);
    private readonly List<TextUnit> units = [];
    private readonly List<TextFormat> formats = [];
    private readonly List<TextLine> lines = [];

    // One stack per tag kind, so that a tag costs the same however many are open.
    private readonly Stack<TextTag>[] openTags = [.. Enum.GetValues<TagKind>().Select(static _ => new Stack<TextTag>())];

    public ReadOnlySpan<TextUnit> Units => CollectionsMarshal.AsSpan(units);
    public ReadOnlySpan<TextFormat> Formats => CollectionsMarshal.AsSpan(formats);
    public ReadOnlySpan<TextLine> Lines => CollectionsMarshal.AsSpan(lines);

    /// <summary>Indexed by <see cref="TextUnit.FirstGlyph"/>.</summary>
    public ReadOnlySpan<ShapedGlyph> Glyphs => CollectionsMarshal.AsSpan(shaper.Glyphs);

    /// <summary>Whether the text has combining marks or characters that consist of several glyphs.</summary>
    public bool HasMarks => shaper.HasMarks;

    /// <summary>The extra advance of a bold glyph; 0 for other styles.</summary>
    public static float BoldWidth(TextStyle style, float size) => (style & TextStyle.Bold) != 0 ? size / 30 : 0;

    /// <summary>Lays out the text, wrapping at the given width, and refills the lists.</summary>
    public void Break(string text, in TextSettings settings, float width)
    {
        units.Clear();
        formats.Clear();
        lines.Clear();
        foreach (Stack<TextTag> open in openTags)
            open.Clear();
        Font font = settings.Font.OrNull() ?? fonts.Default;
        formats.Add(new TextFormat { Size = settings.Size, Style = settings.Style, Color = settings.Color.To32() });
        ReadUnits(text, settings);
        shaper.Shape(text, font.Face, CollectionsMarshal.AsSpan(units), Formats);
        BreakLines(text, width);
    }

    private void ReadUnits(string text, in TextSettings settings)
    {
        for (int i = 0; i < text.Length;)
        {
            var unit = new TextUnit { Format = formats.Count - 1, FirstGlyph = -1 };
            if (settings.Markup && text[i] == '<' && TextMarkup.TryRead(text.AsSpan(i), formats[^1].Size, out TextTag tag) && Apply(tag, settings))
            {
                unit.Kind = UnitKind.Markup;
                for (int k = 0; k < tag.Length; k++)
                    units.Add(unit);
                if (tag.Kind == TagKind.Placeholder)
                    units[i] = unit with { Kind = UnitKind.Placeholder, Format = formats.Count - 2, Width = tag.Placeholder.X };
                i += tag.Length;
                continue;
            }

            unit.Kind = text[i] switch
            {
                '\n' => UnitKind.LineFeed,
                '\r' => UnitKind.Return,
                '\t' => UnitKind.Tab,
                var c when char.IsControl(c) => UnitKind.Control,
                _ => UnitKind.Character,
            };
            units.Add(unit);
            i++;
        }
    }

    /// <summary>Applies an opening or closing tag; returns false for a closing tag that was never opened.</summary>
    private bool Apply(in TextTag tag, in TextSettings settings)
    {
        if (tag.Kind == TagKind.Placeholder)
        {
            // An inline image counts as a character whose font size is its height; the previous format resumes after it.
            TextFormat around = formats[^1];
            formats.Add(around with { Size = tag.Placeholder.Y });
            formats.Add(around);
            return true;
        }

        if (!tag.IsEnd)
            Open(tag.Kind).Push(tag);
        else if (!Open(tag.Kind).TryPop(out _))
            return false;

        TextFormat format = formats[0];
        if (Open(TagKind.Bold).Count > 0)
            format.Style |= TextStyle.Bold;
        if (Open(TagKind.Italic).Count > 0)
            format.Style |= TextStyle.Italic;
        if (Open(TagKind.Size).TryPeek(out TextTag size))
            format.Size = size.Size;
        if (Open(TagKind.Color).TryPeek(out TextTag color))
            format.Color = color.Color with { A = (byte)MathF.Round(color.Color.A * Math.Clamp(settings.Color.A, 0, 1)) };
        formats.Add(format);
        return true;
    }

    private Stack<TextTag> Open(TagKind kind) => openTags[(int)kind];

    private void BreakLines(string text, float limit)
    {
        Span<TextUnit> all = CollectionsMarshal.AsSpan(units);
        int start = 0;
        do
        {
            int end = EndOfLine(text, all, start, limit);
            AddLine(text, all, start, end);
            start = end;
        }
        while (start < all.Length);

        // A trailing line feed starts one more, empty line.
        if (all.Length > 0 && all[^1].Kind == UnitKind.LineFeed)
            AddLine(text, all, all.Length, all.Length);
    }

    private int EndOfLine(string text, ReadOnlySpan<TextUnit> all, int start, float limit)
    {
        float x = 0;
        int breakAt = -1, before = -1;
        for (int i = start; i < all.Length; i++)
        {
            ref readonly TextUnit unit = ref all[i];
            if (unit.Kind == UnitKind.LineFeed)
                return i + 1;
            // A line may break after a zero-width space.
            if (unit.Width <= 0 && (before < 0 || text[i] != LineBreaks.ZeroWidthSpace))
                continue;
            if (before >= 0 && LineBreaks.IsAllowed(CodePointAt(text, all, before), CodePointAt(text, all, i)))
                breakAt = i;
            x += unit.Width;
            if (x > limit + Tolerance && before >= 0 && !IsBlank(text, all, i))
                return shaper.OutsideCharacter(start, breakAt > start ? breakAt : i, all.Length);
            before = i;
        }

        return all.Length;
    }

    private static int CodePointAt(string text, ReadOnlySpan<TextUnit> all, int i) =>
        all[i].Kind == UnitKind.Placeholder ? LineBreaks.InlineImage : Rune.TryGetRuneAt(text, i, out Rune rune) ? rune.Value : text[i];

    private static bool IsBlank(string text, ReadOnlySpan<TextUnit> all, int i) =>
        all[i].Kind is UnitKind.Tab or UnitKind.LineFeed or UnitKind.Return || all[i].Kind == UnitKind.Character && text[i] == ' ';

    private void AddLine(string text, Span<TextUnit> all, int start, int end)
    {
        var line = new TextLine { Start = start, End = end };
        float x = 0;
        for (int i = start; i < end; i++)
        {
            if (all[i].Kind != UnitKind.Markup)
                line.Size = Math.Max(line.Size, formats[all[i].Format].Size);
            all[i].Left = x;
            x += all[i].Width;
            // Trailing white space doesn't count towards the line's width.
            if (all[i].Width > 0 && !IsBlank(text, all, i))
                line.Width = x;
        }

        if (shaper.IsBidirectional)
            shaper.Reorder(all[start..end], start, x - line.Width);
        if (line.Size == 0)
            line.Size = formats[all.Length == 0 ? 0 : all[Math.Min(start, all.Length - 1)].Format].Size;
        if (lines.Count > 0)
            line.Top = lines[^1].Top + lines[^1].Size * LineHeight;
        lines.Add(line);
    }
}

/// <summary>The layout data of one UTF-16 code unit.</summary>
internal struct TextUnit
{
    public UnitKind Kind;
    public bool IsRightToLeft;

    /// <summary>An index into <see cref="TextLayout.Formats"/>.</summary>
    public int Format;

    /// <summary>The distance of the left edge from that of the line.</summary>
    public float Left;

    /// <summary>The horizontal advance.</summary>
    public float Width;

    /// <summary>An index into <see cref="TextLayout.Glyphs"/>, or -1 if the unit has no glyph.</summary>
    public int FirstGlyph;
    public int GlyphCount;
}

internal enum UnitKind : byte
{
    Character,
    Tab,
    Return,
    LineFeed,
    Markup,
    Placeholder,
    /// <summary>A control character: invisible and without width.</summary>
    Control,
}

/// <summary>The formatting of the text between two markup tags.</summary>
internal struct TextFormat
{
    public float Size;
    public TextStyle Style;
    public Color32 Color;
}

/// <summary>A line: its range of code units, its width without trailing spaces, its largest font size and its offset from the text's top.</summary>
internal struct TextLine
{
    public int Start, End;
    public float Width, Size, Top;
}
