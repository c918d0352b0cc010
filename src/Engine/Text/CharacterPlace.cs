namespace Engine.Text;

/// <summary>Where a letter of a text stands.</summary>
public struct CharacterPlace
{
    /// <summary>The left edge, and the top of the line.</summary>
    public Vector2 Cursor;
    /// <summary>How far it moves the cursor on.</summary>
    public float Width;
    /// <summary>The top of this character's own em box: below the top of the line when the line has larger characters.</summary>
    public float Top;
    /// <summary>Its font size, which is the height of its em box; 0 for markup.</summary>
    public float Size;
}
