namespace Engine.Maths;

/// <summary>A pair of whole numbers.</summary>
/// <param name="X">The first.</param>
/// <param name="Y">The second.</param>
public record struct Int2(int X, int Y)
{
    /// <summary>The first.</summary>
    public int X = X;
    /// <summary>The second.</summary>
    public int Y = Y;
}
