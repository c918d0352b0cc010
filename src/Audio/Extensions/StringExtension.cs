namespace Tovin.Extension;

/// <summary>Rich-text markup and letter helpers.</summary>
public static class StringExtension
{
    private const int CaseDistance = 'a' - 'A';

    public static string SetColor(this string? text, Color color)
    {
        Color32 bytes = color.To32();
        return text.SetColor($"{bytes.R:X2}{bytes.G:X2}{bytes.B:X2}");
    }

    /// <summary>Colours the text with a hexadecimal code, given without the "#".</summary>
    public static string SetColor(this string? text, string colorCode) => $"<color=#{colorCode}>{text}</color>";

    public static string ToBold(this string? text) => $"<b>{text}</b>";

    public static string ToItalics(this string? text) => $"<i>{text}</i>";

    public static string ToWhiteBold(this string? text) => text.ToBold().SetColor(Color.White);

    public static string SetSize(this string? text, int size) => $"<size={size}>{text}</size>";

    public static bool IsEnglishLetter(char ch) => char.IsAsciiLetter(ch);

    public static char ToLower(this char ch) => char.IsAsciiLetterUpper(ch) ? (char)(ch + CaseDistance) : char.ToLower(ch);

    public static char ToUpper(this char ch) => char.IsAsciiLetterLower(ch) ? (char)(ch - CaseDistance) : char.ToUpper(ch);

    public static string TrimStartAndEnd(this string text) => text.Trim();
}
