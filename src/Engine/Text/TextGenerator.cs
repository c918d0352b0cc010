using Engine.Application;

namespace Engine.Text;

/// <summary>Lays out a text: breaks it into lines, positions its characters and generates their quads.</summary>
public sealed class TextGenerator
{
    /// <summary>In <see cref="Quads"/>: nothing is drawn for this character.</summary>
    internal const int NoQuad = -1;

    /// <summary>In <see cref="Quads"/>: this character belongs to a markup tag.</summary>
    internal const int InsideTag = -2;

    // Small glyphs get subpixel positions, since rounding to whole pixels would show as uneven gaps.
    // Full-width (CJK) glyphs don't: they are wide enough, and too many to rasterize at several offsets.
    private const float MaxSubpixelSize = 32, FullWidth = 0.98f;

    private Measure widest, highest;

    /// <summary>Four vertices per glyph: top left, top right, bottom right, bottom left. Zero-width combining marks come last.</summary>
    public List<UiVertex> Vertices { get; } = [];

    /// <summary>One entry per UTF-16 code unit of the lines that fit.</summary>
    public List<CharacterPlace> Characters { get; } = [];

    /// <summary>For each UTF-16 code unit of the whole text, the index of the first vertex of its quad.</summary>
    internal List<int> Quads { get; } = [];

    /// <summary>
    /// For each glyph that a character has besides its first, the index of that character, in ascending order.
    /// A label adds the quads of these glyphs after those of all characters.
    /// </summary>
    public List<int> FurtherGlyphs { get; } = [];

    /// <summary>The first vertex of the quad of each of the <see cref="FurtherGlyphs"/>.</summary>
    internal List<int> FurtherQuads { get; } = [];

    /// <summary>The lines that fit into the rectangle.</summary>
    internal List<LineMetrics> Lines { get; } = [];

    /// <summary>Whether a character of the whole text belongs to a markup tag. A label has no quad for it.</summary>
    public bool IsMarkup(int character) => character < Quads.Count && Quads[character] == InsideTag;

    /// <summary>Lays out the text in a rectangle of the given size and refills <see cref="Vertices"/> and <see cref="Characters"/>.</summary>
    public void Generate(string text, in TextSettings settings, Vector2 size)
    {
        Vertices.Clear();
        Characters.Clear();
        Quads.Clear();
        FurtherGlyphs.Clear();
        FurtherQuads.Clear();
        Lines.Clear();
        text ??= "";
        FontLibrary fonts = Module<FontLibrary>.Current;
        TextLayout layout = fonts.Layout;
        layout.Break(text, settings, settings.Horizontal == TextOverflow.Wrap ? size.X : float.PositiveInfinity);

        int fitting = CountFitting(layout.Lines, settings.Vertical, size.Y);
        if (fitting > 0)
        {
            ref readonly TextLine last = ref layout.Lines[fitting - 1];
            float top = (1 - settings.Pivot.Y) * size.Y - AlignmentFactor((int)settings.Anchor / 3) * (size.Y - last.Top - last.Size);
            foreach (ref readonly TextLine line in layout.Lines[..fitting])
            {
                float left = -settings.Pivot.X * size.X + AlignmentFactor((int)settings.Anchor % 3) * (size.X - line.Width);
                Place(text, line, new Vector2(left, top - line.Top), fonts, settings.Scale > 0 ? settings.Scale : 1);
            }

            if (layout.HasMarks)
                AddMarks(fonts, settings.Scale > 0 ? settings.Scale : 1);
        }

        for (int i = Quads.Count; i < text.Length; i++)
            Quads.Add(layout.Units[i].Kind is UnitKind.Markup or UnitKind.Placeholder ? InsideTag : NoQuad);
        fonts.Atlas.RaiseIfReset();
    }

    /// <summary>The width of the longest line when nothing wraps.</summary>
    public float PreferredWidth(string text, in TextSettings settings)
    {
        if (!widest.Matches(text, settings, float.PositiveInfinity))
        {
            TextLayout layout = Module<FontLibrary>.Current.Layout;
            layout.Break(text ?? "", settings, float.PositiveInfinity);
            float width = 0;
            foreach (ref readonly TextLine line in layout.Lines)
                width = Math.Max(width, line.Width);
            widest = new Measure(text, settings, float.PositiveInfinity, width);
        }

        return widest.Result;
    }

    /// <summary>The height of all lines when the text is laid out at the given width.</summary>
    public float PreferredHeight(string text, in TextSettings settings, float width)
    {
        if (settings.Horizontal == TextOverflow.Overflow)
            width = float.PositiveInfinity;
        if (!highest.Matches(text, settings, width))
        {
            TextLayout layout = Module<FontLibrary>.Current.Layout;
            layout.Break(text ?? "", settings, width);
            ref readonly TextLine last = ref layout.Lines[^1];
            highest = new Measure(text, settings, width, last.Top + last.Size * TextLayout.LineHeight);
        }

        return highest.Result;
    }

    /// <summary>The fraction of the free space that lies before the text: 0, 0.5 or 1 for start, centre or end.</summary>
    private static float AlignmentFactor(int anchor) => anchor * 0.5f;

    private static int CountFitting(ReadOnlySpan<TextLine> lines, TextOverflow vertical, float height)
    {
        if (vertical == TextOverflow.Overflow)
            return lines.Length;
        int count = 0;
        while (count < lines.Length && lines[count].Top + lines[count].Size <= height + 0.01f)
            count++;
        return count;
    }

    private void Place(string text, in TextLine line, Vector2 corner, FontLibrary fonts, float scale)
    {
        TextLayout layout = fonts.Layout;
        Lines.Add(new LineMetrics(line.Start, corner.Y, line.Size, corner.X));
        // Snap the baseline to whole pixels to keep glyphs sharp.
        float baseline = MathF.Round((corner.Y - line.Size * TextLayout.Baseline) * scale) / scale;
        for (int i = line.Start; i < line.End; i++)
        {
            ref readonly TextUnit unit = ref layout.Units[i];
            ref readonly TextFormat format = ref layout.Formats[unit.Format];
            var cursor = new Vector2(corner.X + unit.Left, unit.Kind == UnitKind.Placeholder ? baseline : corner.Y);
            Characters.Add(new CharacterPlace
            {
                Cursor = cursor,
                Width = unit.Width,
                Top = corner.Y - (line.Size - format.Size) * TextLayout.Baseline,
                Size = unit.Kind == UnitKind.Markup ? 0 : format.Size,
                Line = Lines.Count - 1,
                IsRightToLeft = unit.IsRightToLeft,
            });
            if (unit.Kind == UnitKind.Placeholder)
            {
                if (unit.Width > 0.001f)
                    AddPlaceholder(cursor, new(unit.Width, format.Size), format.Color);
                Quads.Add(InsideTag);
            }
            else if (unit.Kind == UnitKind.Markup)
            {
                Quads.Add(InsideTag);
            }
            else if (unit.Width > 0.001f && text[i] is not (' ' or '\t') || unit.Kind == UnitKind.Return)
            {
                Quads.Add(Vertices.Count);
                if (unit.FirstGlyph < 0 || !TryAddGlyph(layout.Glyphs[unit.FirstGlyph], format, new(cursor.X, baseline), fonts.Atlas, scale))
                    AddQuad(cursor.X, baseline, cursor.X, baseline, default, format.Color);
            }
            else
            {
                Quads.Add(NoQuad);
            }
        }
    }

    /// <summary>Adds the quads of combining marks, and the additional glyphs of characters that consist of several.</summary>
    private void AddMarks(FontLibrary fonts, float scale)
    {
        TextLayout layout = fonts.Layout;
        int line = -1;
        float baseline = 0;
        for (int i = 0; i < Characters.Count; i++)
        {
            if (line + 1 < Lines.Count && Lines[line + 1].Start <= i)
            {
                line++;
                baseline = MathF.Round((Lines[line].Top - Lines[line].Size * TextLayout.Baseline) * scale) / scale;
            }

            ref readonly TextUnit unit = ref layout.Units[i];
            for (int k = unit.Width > 0.001f ? 1 : 0; k < unit.GlyphCount; k++)
            {
                int first = Vertices.Count;
                if (!TryAddGlyph(layout.Glyphs[unit.FirstGlyph + k], layout.Formats[unit.Format], new(Characters[i].Cursor.X, baseline), fonts.Atlas, scale))
                    continue;
                if (Quads[i] == NoQuad)
                {
                    Quads[i] = first;
                    continue;
                }

                FurtherGlyphs.Add(i);
                FurtherQuads.Add(first);
            }
        }
    }

    /// <summary>Returns false for an invisible glyph.</summary>
    private bool TryAddGlyph(in ShapedGlyph glyph, in TextFormat format, Vector2 cursor, GlyphAtlas atlas, float scale)
    {
        float pixels = format.Size * scale, x = (cursor.X + glyph.Offset.X) * scale, whole = MathF.Round(x);
        int quarters = 0;
        if (pixels <= MaxSubpixelSize && glyph.Advance < FullWidth && !glyph.Face.HasColors)
        {
            x = MathF.Round(x * 4) / 4;
            whole = MathF.Floor(x);
            quarters = (int)((x - whole) * 4);
        }

        AtlasGlyph place = atlas.Find(glyph.Face, glyph.Glyph, pixels, format.Style, quarters);
        if (place.Area.Width == 0)
            return false;

        float left = (whole + place.Area.X) / scale;
        float bottom = (MathF.Round((cursor.Y + glyph.Offset.Y) * scale) + place.Area.Y) / scale;
        // The text's colour only fades an emoji.
        Color32 color = place.IsColored ? new(255, 255, 255, format.Color.A) : format.Color;
        AddQuad(left, bottom, left + place.Area.Width / scale, bottom + place.Area.Height / scale, place.Uv, color, place.IsColored);
        return true;
    }

    /// <summary>Adds an invisible quad that reserves space for an inline image. Its last vertex equals the cursor exactly.</summary>
    private void AddPlaceholder(Vector2 cursor, Vector2 size, Color32 color) =>
        AddQuad(cursor.X, cursor.Y, cursor.X + size.X, cursor.Y + size.Y, default, color);

    private void AddQuad(float left, float bottom, float right, float top, Vector4 uv, Color32 color, bool isColored = false)
    {
        var vertex = new UiVertex
        {
            Position = new(left, top, 0),
            Normal = new(0, 0, -1),
            Tangent = new(1, 0, 0, -1),
            Color = color,
            Uv0 = new(uv.X, uv.W),
            Uv3 = new(isColored ? 1 : 0, 0),
        };
        Vertices.Add(vertex);
        Vertices.Add(vertex with { Position = new(right, top, 0), Uv0 = new(uv.Z, uv.W) });
        Vertices.Add(vertex with { Position = new(right, bottom, 0), Uv0 = new(uv.Z, uv.Y) });
        Vertices.Add(vertex with { Position = new(left, bottom, 0), Uv0 = new(uv.X, uv.Y) });
    }

    /// <summary>A cached measurement with its inputs; layouts ask for the same size repeatedly.</summary>
    private readonly struct Measure(string? text, in TextSettings settings, float limit, float result)
    {
        private readonly string? text = text;
        private readonly Font? font = settings.Font;
        private readonly int size = settings.Size;
        private readonly TextStyle style = settings.Style;
        private readonly bool markup = settings.Markup, isSet = true;
        private readonly float limit = limit;

        public float Result { get; } = result;

        public bool Matches(string? text, in TextSettings settings, float limit) =>
            isSet && text == this.text && limit == this.limit && size == settings.Size && style == settings.Style && markup == settings.Markup
            && ReferenceEquals(font, settings.Font) && (font is null || font != null);
    }
}

/// <summary>A positioned line: the index of its first character, its top, its largest font size and its left edge.</summary>
internal readonly record struct LineMetrics(int Start, float Top, float Size, float Left);
