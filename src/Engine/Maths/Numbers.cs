namespace Engine.Maths;

/// <summary>Floating-point comparison helpers.</summary>
public static class Numbers
{
    /// <summary>Whether two floats are equal within a relative tolerance of 1e-6.</summary>
    public static bool Near(float a, float b) =>
        Math.Abs(a - b) < Math.Max(0.000001f * Math.Max(Math.Abs(a), Math.Abs(b)), 8 * float.Epsilon);
}
