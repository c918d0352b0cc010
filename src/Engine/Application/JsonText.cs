using System.Globalization;
using System.Text;

namespace Engine.Application;

/// <summary>Repairs JSON text and reads its numbers, where services write them differently than the parser accepts.</summary>
internal static class JsonText
{
    private const char Replacement = '\uFFFD';

    /// <summary>
    /// Replaces unpaired surrogates, escaped or not, by U+FFFD. Services that shorten texts by their length in UTF-16 send them,
    /// and the parser refuses them in values and keys.
    /// </summary>
    public static string ReplaceUnpairedSurrogates(string json)
    {
        if (!json.Contains(@"\ud", StringComparison.OrdinalIgnoreCase) && json.AsSpan().IndexOfAnyInRange('\uD800', '\uDFFF') < 0)
            return json;

        StringBuilder? repaired = null;
        int copied = 0;
        for (int i = 0; i < json.Length;)
        {
            char unit = UnitAt(json, i, out int length);
            if (char.IsSurrogate(unit))
            {
                int next = i + length, nextLength = 0;
                char low = next < json.Length ? UnitAt(json, next, out nextLength) : '\0';
                bool isPair = char.IsHighSurrogate(unit) && char.IsLowSurrogate(low);
                if (isPair)
                    length += nextLength;
                // The parser doesn't join an escaped half with an unescaped one.
                if (!isPair || length != 2 * nextLength)
                {
                    repaired = (repaired ?? new StringBuilder(json.Length)).Append(json, copied, i - copied);
                    repaired = isPair ? repaired.Append(unit).Append(low) : repaired.Append(Replacement);
                    copied = i + length;
                }
            }

            i += length;
        }

        return repaired == null ? json : repaired.Append(json, copied, json.Length - copied).ToString();
    }

    /// <summary>Reads a number without a fraction, however it is written: 3, 3.0, 3e0.</summary>
    public static bool TryReadWhole(ReadOnlySpan<char> text, out decimal number) =>
        decimal.TryParse(text, NumberStyles.Float, CultureInfo.InvariantCulture, out number) && decimal.Truncate(number) == number;

    /// <summary>The UTF-16 unit at an index of a JSON text, and the length of its spelling. Other escapes than \uXXXX yield a backslash.</summary>
    private static char UnitAt(string json, int i, out int length)
    {
        length = 1;
        if (json[i] != '\\' || i + 1 == json.Length)
            return json[i];
        length = 2;
        if (json[i + 1] != 'u' || i + 6 > json.Length || !ushort.TryParse(json.AsSpan(i + 2, 4), NumberStyles.AllowHexSpecifier, null, out ushort unit))
            return '\\';
        length = 6;
        return (char)unit;
    }
}
