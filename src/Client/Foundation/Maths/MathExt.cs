/// <summary>Truncates numbers to three decimals and hashes them at two.</summary>
public static class MathExt
{
    public static float ToFixed(float value) => ToDirection(value) * MathF.Floor(MathF.Abs(value * 1000)) * 0.001f;

    public static Vector2 ToFixed(Vector2 value) => new(ToFixed(value.X), ToFixed(value.Y));

    public static Vector3 ToFixed(Vector3 value) => new(ToFixed(value.X), ToFixed(value.Y), ToFixed(value.Z));

    public static int ToDirection(float value) => value >= 0 ? 1 : -1;

    /// <summary>A hash that is equal for numbers that round to the same two decimals.</summary>
    public static int GetFixedHashCode(float value) => ((int)Math.Round((double)(value * 100)) * 0.01f).GetHashCode();
}
