using System.Globalization;
using System.Text.RegularExpressions;

namespace Engine.Application;

/// <summary>Repairs JSON text and reads its numbers, where services write them differently than the parser accepts.</summary>
internal static partial class JsonText
{
    /// <summary>
    /// Replaces unpaired surrogates, escaped or not, by U+FFFD. Services that shorten texts by their length in UTF-16 send them,
    /// and the parser refuses them in values and keys.
    /// </summary>
    public static string ReplaceUnpairedSurrogates(string json) =>
        json.Contains(@"\ud", StringComparison.OrdinalIgnoreCase) || json.AsSpan().IndexOfAnyInRange('\uD800', '\uDFFF') >= 0
            ? Surrogates().Replace(json, static match => match.Groups["half"].Success ? "\uFFFD" : match.Value)
            : json;

    /// <summary>Reads a number without a fraction, however it is written: 3, 3.0, 3e0.</summary>
    public static bool TryReadWhole(ReadOnlySpan<char> text, out decimal number) =>
        decimal.TryParse(text, NumberStyles.Float, CultureInfo.InvariantCulture, out number) && decimal.Truncate(number) == number;

    // Escaped backslashes and whole pairs come first, so that no half is found inside them.
    [GeneratedRegex(@"\\\\|\\u[dD][89abAB]..\\u[dD][c-fC-F]..|[\uD800-\uDBFF][\uDC00-\uDFFF]|(?<half>\\u[dD][89a-fA-F]..|[\uD800-\uDFFF])")]
    private static partial Regex Surrogates();
}
