using System.Globalization;
using System.Text;

namespace QUON.GameUtil.XML;

/// <summary>What stands between "&amp;" and ";".</summary>
internal static class CharacterReference
{
    /// <summary>The character of a number, which may take two units; null for anything else.</summary>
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
