/// <summary>Numbers cut to three decimals, and a hash that looks at two.</summary>
public static class MathExt
{
    public static float ToFixed(float value) => ToDirection(value) * MathF.Floor(MathF.Abs(value * 1000)) * 0.001f;

    public static Vector2 ToFixed(Vector2 value) => new(ToFixed(value.X), ToFixed(value.Y));

    public static Vector3 ToFixed(Vector3 value) => new(ToFixed(value.X), ToFixed(value.Y), ToFixed(value.Z));

    public static int ToDirection(float value) => value >= 0 ? 1 : -1;

    /// <summary>The same for numbers that are equal when rounded to two decimals.</summary>
    public static int GetFixedHashCode(float value) => ((int)Math.Round((double)(value * 100)) * 0.01f).GetHashCode();
}
