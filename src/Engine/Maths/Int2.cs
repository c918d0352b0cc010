namespace Engine.Maths;

/// <summary>A 2D integer vector, such as a size in pixels.</summary>
public record struct Int2(int X, int Y)
{
    /// <summary>The horizontal component.</summary>
    public int X = X;
    /// <summary>The vertical component.</summary>
    public int Y = Y;
}
