namespace Engine.Maths;

/// <summary>Floating-point comparison helpers.</summary>
public static class Numbers
{
    /// <summary>Whether two floats are equal within a relative tolerance of 1e-6.</summary>
    public static bool Near(float a, float b) =>
        Math.Abs(a - b) < Math.Max(0.000001f * Math.Max(Math.Abs(a), Math.Abs(b)), 8 * float.Epsilon);

    // x - x is NaN for NaN and infinity, and 0 for all other numbers.
    internal static bool IsFinite(Vector2 v) => v - v == default;

    internal static bool IsFinite(Vector3 v) => v - v == default;

    internal static bool IsFinite(Quaternion q) => q - q == default;

    /// <summary>Replaces NaN and infinity, as a division by 0 returns them, with 0.</summary>
    internal static float FiniteOrZero(float value) => float.IsFinite(value) ? value : 0;
}
