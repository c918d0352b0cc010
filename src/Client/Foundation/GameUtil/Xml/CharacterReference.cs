using System.Globalization;
using System.Text;

namespace QUON.GameUtil.XML;

/// <summary>Decodes XML character references and the predefined entities.</summary>
internal static class CharacterReference
{
    /// <summary>Decodes a numeric reference, possibly to a surrogate pair; null when it is not a valid code point.</summary>
    public static string? Read(string digits, bool hexadecimal)
    {
        NumberStyles style = hexadecimal ? NumberStyles.AllowHexSpecifier : NumberStyles.None;
        return int.TryParse(digits, style, CultureInfo.InvariantCulture, out int number) && Rune.TryCreate(number, out Rune rune)
            ? rune.ToString()
            : null;
    }

    public static char? Named(string name) => name switch
    {
        "amp" => '&',
        "quot" => '"',
        "apos" => '\'',
        "lt" => '<',
        "gt" => '>',
        _ => null,
    };
}
