namespace Engine.Text;

/// <summary>The position and size of one character of a laid-out text.</summary>
public struct CharacterPlace
{
    /// <summary>The character's left edge (x) and the top of its line (y); for an inline image, y is the baseline.</summary>
    public Vector2 Cursor;
    /// <summary>The character's horizontal advance.</summary>
    public float Width;
    /// <summary>The top of this character's own em box: below the top of the line when the line has larger characters.</summary>
    public float Top;
    /// <summary>The character's font size, which is the height of its em box; 0 for markup.</summary>
    public float Size;
    /// <summary>The index of the character's line.</summary>
    public int Line;
    /// <summary>Whether the text runs to the left here, so that the next character is on this one's left side.</summary>
    public bool IsRightToLeft;
}
