namespace Engine.Maths;

/// <summary>An RGBA colour with 8 bits per channel.</summary>
/// <param name="R">Red.</param>
/// <param name="G">Green.</param>
/// <param name="B">Blue.</param>
/// <param name="A">Opacity.</param>
public record struct Color32(byte R, byte G, byte B, byte A = 255)
{
    /// <summary>Red.</summary>
    public byte R = R;
    /// <summary>Green.</summary>
    public byte G = G;
    /// <summary>Blue.</summary>
    public byte B = B;
    /// <summary>Opacity.</summary>
    public byte A = A;

    /// <summary>Converts to float channels from 0 to 1.</summary>
    public static implicit operator Color(Color32 c) => new(c.R / 255f, c.G / 255f, c.B / 255f, c.A / 255f);
}
