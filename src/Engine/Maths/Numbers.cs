namespace Engine.Maths;

/// <summary>Comparisons of floats.</summary>
public static class Numbers
{
    /// <summary>Whether two floats are equal up to rounding.</summary>
    public static bool Near(float a, float b) =>
        Math.Abs(a - b) < Math.Max(0.000001f * Math.Max(Math.Abs(a), Math.Abs(b)), 8 * float.Epsilon);
}
