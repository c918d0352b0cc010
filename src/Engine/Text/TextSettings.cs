namespace Engine.Text;

/// <summary>How a text is laid out. Lengths are canvas units.</summary>
public struct TextSettings
{
    /// <summary>The font; null selects the default font.</summary>
    public Font Font;
    /// <summary>The font size.</summary>
    public int Size;
    /// <summary>Bold, italic, both or neither.</summary>
    public TextStyle Style;
    /// <summary>The alignment of the text in its rectangle.</summary>
    public TextAnchor Anchor;
    /// <summary>Whether lines wrap at the right edge or run past it.</summary>
    public TextOverflow Horizontal;
    /// <summary>Whether lines below the bottom edge are dropped or drawn.</summary>
    public TextOverflow Vertical;
    /// <summary>Whether markup tags are interpreted instead of shown.</summary>
    public bool Markup;
    /// <summary>Pixels per unit; 0 counts as 1.</summary>
    public float Scale;
    /// <summary>The text colour outside of color tags.</summary>
    public Color Color;
    /// <summary>The origin of the generated positions, as a normalized point of the rectangle.</summary>
    public Vector2 Pivot;
}

/// <summary>The weight and slant of a text.</summary>
public enum TextStyle
{
    /// <summary>The font's regular glyphs.</summary>
    Normal,
    /// <summary>Synthetic bold: the glyph outlines are thickened.</summary>
    Bold,
    /// <summary>Synthetic italic: the glyphs are slanted.</summary>
    Italic,
    /// <summary>Both thickened and slanted.</summary>
    BoldItalic,
}

/// <summary>What a text does at an edge of its rectangle.</summary>
public enum TextOverflow
{
    /// <summary>Lines wrap at the right edge; lines below the bottom edge are dropped.</summary>
    Wrap,
    /// <summary>The text continues past the edge.</summary>
    Overflow,
}

#pragma warning disable CS1591 // The names say it all.
/// <summary>The alignment of a text in its rectangle.</summary>
public enum TextAnchor
{
    UpperLeft, UpperCenter, UpperRight, MiddleLeft, MiddleCenter, MiddleRight, LowerLeft, LowerCenter, LowerRight,
}
