namespace Engine.Text;

/// <summary>How a text is laid out. Lengths are canvas units.</summary>
public struct TextSettings
{
    /// <summary>The letters' design.</summary>
    public Font Font;
    /// <summary>The letters' height.</summary>
    public int Size;
    /// <summary>Bold, italic, both or neither.</summary>
    public TextStyle Style;
    /// <summary>Where in its rectangle the text stands.</summary>
    public TextAnchor Anchor;
    /// <summary>What happens at the right edge.</summary>
    public TextOverflow Horizontal;
    /// <summary>What happens at the bottom edge.</summary>
    public TextOverflow Vertical;
    /// <summary>Whether tags in the text change its look.</summary>
    public bool Markup;
    /// <summary>Pixels per unit; 0 counts as 1.</summary>
    public float Scale;
    /// <summary>The colour where no tag gives another.</summary>
    public Color Color;
    /// <summary>The point of the rectangle, 0 to 1, from which positions count.</summary>
    public Vector2 Pivot;
}

/// <summary>The look of letters.</summary>
public enum TextStyle
{
    /// <summary>As the font has them.</summary>
    Normal,
    /// <summary>Thick.</summary>
    Bold,
    /// <summary>Slanted.</summary>
    Italic,
    /// <summary>Thick and slanted.</summary>
    BoldItalic,
}

/// <summary>What a text does at an edge of its rectangle.</summary>
public enum TextOverflow
{
    /// <summary>It breaks lines at the right edge and leaves out lines below the bottom edge.</summary>
    Wrap,
    /// <summary>It goes on.</summary>
    Overflow,
}

#pragma warning disable CS1591 // The names say it all.
/// <summary>A place in a rectangle.</summary>
public enum TextAnchor
{
    UpperLeft, UpperCenter, UpperRight, MiddleLeft, MiddleCenter, MiddleRight, LowerLeft, LowerCenter, LowerRight,
}
