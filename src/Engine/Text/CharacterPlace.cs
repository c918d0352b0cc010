namespace Engine.Text;

/// <summary>Where a letter of a text stands.</summary>
public struct CharacterPlace
{
    /// <summary>The left edge, and the top of the line.</summary>
    public Vector2 Cursor;
    /// <summary>How far it moves the cursor on.</summary>
    public float Width;
}
