namespace Engine.Maths;

/// <summary>An integer rectangle with y pointing up.</summary>
/// <param name="X">Left edge.</param>
/// <param name="Y">Bottom edge.</param>
/// <param name="Width">Width.</param>
/// <param name="Height">Height.</param>
public record struct IntRect(int X, int Y, int Width, int Height)
{
    /// <summary>Left edge.</summary>
    public int X = X;
    /// <summary>Bottom edge.</summary>
    public int Y = Y;
    /// <summary>Width.</summary>
    public int Width = Width;
    /// <summary>Height.</summary>
    public int Height = Height;
}
