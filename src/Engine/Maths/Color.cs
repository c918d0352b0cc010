namespace Engine.Maths;

/// <summary>An RGBA colour with float channels, usually from 0 to 1.</summary>
/// <param name="r">Red.</param>
/// <param name="g">Green.</param>
/// <param name="b">Blue.</param>
/// <param name="a">Opacity.</param>
public struct Color(float r, float g, float b, float a = 1) : IEquatable<Color>
{
    /// <summary>Red.</summary>
    public float R = r;
    /// <summary>Green.</summary>
    public float G = g;
    /// <summary>Blue.</summary>
    public float B = b;
    /// <summary>Opacity.</summary>
    public float A = a;

    /// <summary>Opaque white.</summary>
    public static Color White => new(1, 1, 1);
    /// <summary>Opaque black.</summary>
    public static Color Black => new(0, 0, 0);
    /// <summary>Transparent black: all channels are 0.</summary>
    public static Color Clear => default;

    /// <summary>Converts to 8 bits per channel, clamping and rounding.</summary>
    public readonly Color32 To32() => new(ToByte(R), ToByte(G), ToByte(B), ToByte(A));

    /// <summary>Interpolates linearly between two colours; <paramref name="t"/> is clamped to the range 0 to 1.</summary>
    public static Color Lerp(Color a, Color b, float t)
    {
        t = Math.Clamp(t, 0, 1);
        return new(a.R + (b.R - a.R) * t, a.G + (b.G - a.G) * t, a.B + (b.B - a.B) * t, a.A + (b.A - a.A) * t);
    }

    /// <summary>Multiplies every channel, including alpha, by a factor.</summary>
    public static Color operator *(Color c, float f) => new(c.R * f, c.G * f, c.B * f, c.A * f);

    /// <summary>Multiplies two colours channel by channel.</summary>
    public static Color operator *(Color a, Color b) => new(a.R * b.R, a.G * b.G, a.B * b.B, a.A * b.A);

    /// <summary>Approximate equality: ignores differences below about 1e-5.</summary>
    public static bool operator ==(Color a, Color b)
    {
        float r = a.R - b.R, g = a.G - b.G, bl = a.B - b.B, al = a.A - b.A;
        return r * r + g * g + bl * bl + al * al < 9.9999994E-11f;
    }

    /// <summary>Approximate inequality: ignores differences below about 1e-5.</summary>
    public static bool operator !=(Color a, Color b) => !(a == b);

    /// <summary>Exact equality of all four channels.</summary>
    public readonly bool Equals(Color other) => R.Equals(other.R) && G.Equals(other.G) && B.Equals(other.B) && A.Equals(other.A);

    /// <inheritdoc/>
    public override readonly bool Equals(object? obj) => obj is Color other && Equals(other);

    /// <inheritdoc/>
    public override readonly int GetHashCode() => HashCode.Combine(R, G, B, A);

    /// <inheritdoc/>
    public override readonly string ToString() => TextForm.Of(this);

    private static byte ToByte(float part) => (byte)MathF.Round(Math.Clamp(float.IsNaN(part) ? 0 : part, 0, 1) * 255);
}
