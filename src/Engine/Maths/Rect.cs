namespace Engine.Maths;

/// <summary>A rectangle with y pointing up, given by its bottom left corner and its size.</summary>
/// <param name="X">Left edge.</param>
/// <param name="Y">Bottom edge.</param>
/// <param name="Width">Width.</param>
/// <param name="Height">Height.</param>
public record struct Rect(float X, float Y, float Width, float Height)
{
    /// <summary>Left edge.</summary>
    public float X = X;
    /// <summary>Bottom edge.</summary>
    public float Y = Y;
    /// <summary>Width.</summary>
    public float Width = Width;
    /// <summary>Height.</summary>
    public float Height = Height;

    /// <summary>Whether the point is inside; the right and top edges are exclusive.</summary>
    public readonly bool Contains(Vector2 p) => p.X >= X && p.X < X + Width && p.Y >= Y && p.Y < Y + Height;
}
