using Engine.Application;

/// <summary>Parses numbers and lists in configuration strings. An invalid number becomes 0.</summary>
public static class StringExpands
{
    private delegate bool Parser<T>(string text, out T value);

    public static int SafeToInt(this string? obj) => int.TryParse(obj, out int value) ? value : 0;

    public static long SafeToLong(this string? obj) => long.TryParse(obj, out long value) ? value : 0;

    public static float SafeToFloat(this string? obj) => float.TryParse(obj, out float value) ? value : 0;

    public static bool IsNotNullAndEmpty([NotNullWhen(true)] this string? s) => !string.IsNullOrEmpty(s);

    /// <summary>Splits the string and keeps empty parts. A null or empty string gives an empty array.</summary>
    public static string[] ToStringArray(this string? str, string split) => string.IsNullOrEmpty(str) ? [] : str.Split(split);

    public static int[] ToIntArray(this string? str, string split) => ParseAll<int>(str.ToStringArray(split), int.TryParse, "ToIntArray", str);

    public static float[] ToFloatArray(this string? str, string split) => ParseAll<float>(str.ToStringArray(split), float.TryParse, "ToFloatArray", str);

    public static string[][] ToNestStringArray(this string? str, string splitOutSide, string splitInSide) =>
        Array.ConvertAll(str.ToStringArray(splitOutSide), part => part.Split(splitInSide));

    public static int[][] ToNestIntArray(this string? str, string splitOutSide, string splitInSide) =>
        Array.ConvertAll(str.ToNestStringArray(splitOutSide, splitInSide), parts => ParseAll<int>(parts, int.TryParse, "ToNestIntArray", str));

    public static float[][] ToNestFloatArray(this string? str, string splitOutSide, string splitInSide) =>
        Array.ConvertAll(str.ToNestStringArray(splitOutSide, splitInSide), parts => ParseAll<float>(parts, float.TryParse, "ToNestFloatArray", str));

    public static Vector3 Str3ToVector3(this string? str, string split) =>
        ParseFirst(str, split, 3, "Str3ToVector3") is [var x, var y, var z] ? new(x, y, z) : default;

    /// <summary>Parses two numbers as x and z; y is 0.</summary>
    public static Vector3 Str2ToVector3(this string? str, string split) =>
        ParseFirst(str, split, 2, "Str2ToVector3") is [var x, var z] ? new(x, 0, z) : default;

    public static Vector2 Str2ToVector2(this string? str, string split) =>
        ParseFirst(str, split, 2, "Str2ToVector2") is [var x, var y] ? new(x, y) : default;

    /// <summary>Parses the first <paramref name="count"/> numbers; empty if the string has fewer parts.</summary>
    private static float[] ParseFirst(string? str, string split, int count, string operation)
    {
        string[] parts = str.ToStringArray(split);
        return parts.Length < count ? [] : ParseAll<float>(parts[..count], float.TryParse, operation, str);
    }

    private static T[] ParseAll<T>(string[] parts, Parser<T> parse, string operation, string? str) => Array.ConvertAll(parts, part =>
    {
        if (!parse(part, out T value))
            Log.Error($"{operation} error value: {part} str: {str}");
        return value;
    });
}
