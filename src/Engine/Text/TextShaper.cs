using System.Globalization;
using System.Text;
using HarfBuzzSharp;

namespace Engine.Text;

/// <summary>Splits a text into runs of one format, direction, script and font, and shapes each into glyphs.</summary>
internal sealed class TextShaper(FontLibrary fonts)
{
    private const int TabWidth = 4;

    // Zero width and neutral to the text around it.
    private const char Invisible = '\u200B';

    private readonly HarfBuzzSharp.Buffer buffer = new();
    private readonly ChinesePunctuation punctuation = new();

    // The text without markup, which must not affect the letters around it, and where each of its characters came from.
    private char[] letters = GC.AllocateUninitializedArray<char>(256, pinned: true);
    private int[] places = new int[256];
    private int[] visual = [];
    private int count, shown;

    // Created on first use, since it searches for a library.
    [field: MaybeNull]
    private BidiOrder Order => field ??= new BidiOrder();

    /// <summary>Each run's from left to right.</summary>
    public List<ShapedGlyph> Glyphs { get; } = [];

    /// <summary>Whether the text has combining marks or characters that consist of several glyphs.</summary>
    public bool HasMarks { get; private set; }

    /// <summary>Whether the text has right-to-left parts, so that its lines need <see cref="Reorder"/>.</summary>
    public bool IsBidirectional { get; private set; }

    /// <summary>Refills the glyphs and sets those of the units, their widths and their directions.</summary>
    public void Shape(string text, FontFace requested, Span<TextUnit> units, ReadOnlySpan<TextFormat> formats)
    {
        Glyphs.Clear();
        HasMarks = false;
        ReadLetters(text, units);
        FindDirections(units);
        punctuation.Read(letters.AsSpan(0, count));
        for (int start = 0; start < count;)
        {
            ref TextUnit first = ref units[places[start]];
            int end = start + 1;
            if (first.Kind == UnitKind.Tab)
                first.Width = requested.Advance(' ') * formats[first.Format].Size * TabWidth;
            if (first.Kind == UnitKind.Character)
            {
                while (end < count && IsAlike(first, units[places[end]]))
                    end++;
                ShapeRuns(start, end, requested, units, formats[first.Format]);
            }

            start = end;
        }
    }

    /// <summary>Puts the units of a line into their visual order. Called for each line in turn.</summary>
    /// <param name="start">The index of the line's first unit.</param>
    /// <param name="trailing">The width of the white space at the line's end.</param>
    public void Reorder(Span<TextUnit> line, int start, float trailing)
    {
        int first = shown;
        while (shown < count && places[shown] < start + line.Length)
            shown++;
        if (shown == first)
            return;
        if (visual.Length < shown - first)
            visual = new int[(shown - first) * 2];
        // Trailing white space hangs out of the line, on the left if the paragraph runs to the left.
        float x = Order.Arrange(first, shown, visual) ? -trailing : 0;
        foreach (int character in visual.AsSpan(0, shown - first))
        {
            ref TextUnit unit = ref line[places[first + character] - start];
            unit.Left = x;
            x += unit.Width;
        }
    }

    /// <summary>Moves a line's end out of the middle of a character that consists of several; the line keeps at least one.</summary>
    public int OutsideCharacter(int start, int end, int length)
    {
        int letter = places.AsSpan(0, count).BinarySearch(end);
        if (letter <= 0 || IsSingle(letters[letter - 1]) && IsSingle(letters[letter]))
            return end;
        ReadOnlySpan<char> all = letters.AsSpan(0, count);
        int whole = CaretMovement.Within(all, letter);
        if (places[whole] <= start)
            whole = CaretMovement.After(all, letter);
        return whole < count ? places[whole] : length;
    }

    /// <summary>Whether a character never joins another of this kind: Latin and Chinese ones.</summary>
    private static bool IsSingle(char c) => c is < '\u0300' or >= '\u4E00' and < '\uA000';

    private static bool IsAlike(in TextUnit a, in TextUnit b) =>
        b.Kind == UnitKind.Character && a.Format == b.Format && a.IsRightToLeft == b.IsRightToLeft;

    /// <summary>Joiners stay in the font of the preceding character. So do combining marks, unless only another font has them.</summary>
    private bool JoinsFont(FontFace face, Rune rune, FontFace requested) => rune.Value >= 0x300 && Rune.GetUnicodeCategory(rune) switch
    {
        UnicodeCategory.Format => true,
        UnicodeCategory.NonSpacingMark or UnicodeCategory.EnclosingMark => face.Has(rune.Value) || !fonts.For(rune.Value, requested).Has(rune.Value),
        _ => false,
    };

    /// <summary>The script, if it is shaped by rules of its own; European and East Asian ones share theirs, and so count as Latin.</summary>
    private static Script ScriptOf(Rune rune) =>
        rune.Value is >= 0x530 and < 0x1E00 or >= 0xA4D0 and < 0xAC00 or >= 0xFB00 and < 0xFE00 or >= 0xFE70 and < 0xFF00 or >= 0x10000 and < 0x1F000
            ? UnicodeFunctions.Default.GetScript(rune.Value)
            : Rune.IsLetter(rune) ? Script.Latin : Script.Common;

    private void ReadLetters(string text, ReadOnlySpan<TextUnit> units)
    {
        count = shown = 0;
        if (letters.Length < units.Length)
        {
            letters = GC.AllocateUninitializedArray<char>(units.Length * 2, pinned: true);
            places = new int[units.Length * 2];
        }

        for (int i = 0; i < units.Length; i++)
        {
            if (units[i].Kind == UnitKind.Markup)
                continue;
            letters[count] = units[i].Kind switch
            {
                UnitKind.Placeholder => (char)LineBreaks.InlineImage,
                UnitKind.Return or UnitKind.Control => Invisible,
                // Would end a paragraph, but not its line.
                _ => text[i] == '\u2029' ? Invisible : text[i],
            };
            places[count++] = i;
        }
    }

    private void FindDirections(Span<TextUnit> units)
    {
        IsBidirectional = false;
        if (!BidiOrder.IsNeeded(letters.AsSpan(0, count)))
            return;
        ReadOnlySpan<byte> levels = Order.Resolve(letters, count);
        IsBidirectional = levels.Length > 0;
        for (int i = 0; i < levels.Length; i++)
            units[places[i]].IsRightToLeft = (levels[i] & 1) != 0;
    }

    private void ShapeRuns(int start, int end, FontFace requested, Span<TextUnit> units, in TextFormat format)
    {
        while (start < end)
        {
            int next = EndOfRun(start, end, requested, out FontFace face, out bool isEmoji);
            int first = Glyphs.Count;
            // The parts of an emoji only join from left to right.
            face.Shape(letters.AsSpan(0, count), start..next, units[places[start]].IsRightToLeft && !isEmoji, isEmoji, buffer, Glyphs);
            Assign(first, units, format);
            start = next;
        }
    }

    private int EndOfRun(int start, int end, FontFace requested, out FontFace face, out bool isEmoji)
    {
        face = requested;
        isEmoji = false;
        Script script = Script.Common;
        int i = start;
        while (i < end)
        {
            ReadOnlySpan<char> rest = letters.AsSpan(i, end - i);
            Rune.DecodeFromUtf16(rest, out Rune rune, out int length);
            int emoji = Emoji.LengthAt(rest);
            Script own = ScriptOf(rune);
            FontFace needed;
            if (emoji > 0)
                needed = fonts.ForEmoji(rune.Value, rest[..(length = emoji)].Contains(Emoji.ColorSelector), requested);
            else if (i > start && !isEmoji && (JoinsFont(face, rune, requested) || (rune.Value == ' ' || own != Script.Latin && own != Script.Common) && face.Has(rune.Value)))
                needed = face;
            else
                needed = FontOf(i, rune, requested);

            if (i == start)
                (face, isEmoji) = (needed, emoji > 0);
            else if (needed != face || isEmoji != emoji > 0)
                break;
            if (own != Script.Common && own != Script.Inherited)
            {
                if (script != Script.Common && script != own)
                    break;
                script = own;
            }

            i += length;
        }

        return i;
    }

    private FontFace FontOf(int character, Rune rune, FontFace requested)
    {
        // Invisible, so any font will do.
        if (Rune.GetUnicodeCategory(rune) == UnicodeCategory.Format)
            return requested;
        if (punctuation.IsChinese(character) && fonts.For('中', requested) is var chinese && chinese.Has(rune.Value))
            return chinese;
        return fonts.For(rune.Value, requested);
    }

    /// <summary>Gives the glyphs from an index on to the characters that they show.</summary>
    private void Assign(int first, Span<TextUnit> units, in TextFormat format)
    {
        Span<ShapedGlyph> shaped = System.Runtime.InteropServices.CollectionsMarshal.AsSpan(Glyphs);
        for (int i = first; i < shaped.Length; i++)
        {
            ref ShapedGlyph glyph = ref shaped[i];
            int place = places[glyph.Unit];
            ref TextUnit unit = ref units[place];
            if (unit.FirstGlyph < 0)
                unit.FirstGlyph = i;
            // Where several glyphs form one character, each is offset by the advance of those before it.
            glyph = glyph with { Unit = place, Offset = glyph.Offset * format.Size + new Vector2(unit.Width, 0) };
            unit.GlyphCount++;
            HasMarks |= glyph.Advance == 0 || unit.GlyphCount > 1;
            if (glyph.Advance != 0)
                unit.Width += glyph.Advance * format.Size + TextLayout.BoldWidth(format.Style, format.Size);
        }
    }
}
