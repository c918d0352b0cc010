using System.Globalization;

namespace QUON.Common.Config;

/// <summary>Parses colours, vectors and rectangles from config strings such as "[1, 2]". Invalid input gives false and zero.</summary>
public static class TypeParser
{
    /// <summary>Strips enclosing square brackets; without them, trims whitespace.</summary>
    public static string trimBracket(string str) => str.StartsWith('[') && str.EndsWith(']') ? str[1..^1] : str.Trim();

    /// <summary>Parses "RRGGBBAA", "RRGGBB", "r,g,b" or "r,g,b,a" into 0xRRGGBBAA.</summary>
    public static bool ParseColorToInt(string? str, out int color)
    {
        color = 0;
        if (string.IsNullOrEmpty(str))
            return false;
        if (str.Length is 6 or 8 && str.All(char.IsAsciiHexDigit))
        {
            uint digits = uint.Parse(str, NumberStyles.AllowHexSpecifier, CultureInfo.InvariantCulture);
            color = (int)(str.Length == 8 ? digits : digits << 8 | 0xFF);
            return true;
        }

        string[] parts = trimBracket(str).Split(',');
        if (parts.Length is not (3 or 4))
            return false;
        int[] channels = [0, 0, 0, 0xFF];
        for (int i = 0; i < parts.Length; i++)
        {
            if (!int.TryParse(parts[i].AsSpan().Trim(), NumberStyles.Integer, CultureInfo.InvariantCulture, out channels[i]))
                return false;
        }

        foreach (int channel in channels)
            color = color << 8 | channel & 0xFF;
        return true;
    }

    public static int getColorFromString(string? str)
    {
        ParseColorToInt(str, out int color);
        return color;
    }

    public static bool ParseColor(string? str, out Color32 color)
    {
        bool isValid = ParseColorToInt(str, out int value);
        color = new Color32 { R = (byte)(value >> 24), G = (byte)(value >> 16), B = (byte)(value >> 8), A = (byte)value };
        return isValid;
    }

    public static bool ParseVector2(string? str, out Vector2 value)
    {
        Span<float> parts = stackalloc float[2];
        bool isValid = ParseNumbers(str, parts);
        value = new Vector2(parts);
        return isValid;
    }

    public static bool ParseVector3(string? str, out Vector3 value)
    {
        Span<float> parts = stackalloc float[3];
        bool isValid = ParseNumbers(str, parts);
        value = new Vector3(parts);
        return isValid;
    }

    public static bool ParseVector4(string? str, out Vector4 value)
    {
        Span<float> parts = stackalloc float[4];
        bool isValid = ParseNumbers(str, parts);
        value = new Vector4(parts);
        return isValid;
    }

    public static bool ParseRect(string? str, out Rect value)
    {
        Span<float> parts = stackalloc float[4];
        bool isValid = ParseNumbers(str, parts);
        value = new Rect { X = parts[0], Y = parts[1], Width = parts[2], Height = parts[3] };
        return isValid;
    }

    private static bool ParseNumbers(string? text, Span<float> numbers)
    {
        numbers.Clear();
        string[] parts = string.IsNullOrEmpty(text) ? [] : trimBracket(text).Split(',');
        bool isValid = parts.Length == numbers.Length;
        for (int i = 0; isValid && i < parts.Length; i++)
            isValid = float.TryParse(parts[i].AsSpan().Trim(), NumberStyles.Float, CultureInfo.InvariantCulture, out numbers[i]) && float.IsFinite(numbers[i]);
        if (!isValid)
            numbers.Clear();
        return isValid;
    }
}
