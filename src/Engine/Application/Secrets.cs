using System.Text;
using System.Text.RegularExpressions;

namespace Engine.Application;

/// <summary>Keeps secrets out of logs and files.</summary>
public static partial class Secrets
{
    private const string Stars = "***";
    private const int OutsideStrings = -1;

    private static readonly (UInt128 Code, UInt128 Bits)[] names =
        [.. ((string[])["token", "password", "pwd", "secret", "authorization", "cookie"]).Select(static name =>
            (name.Aggregate(UInt128.Zero, Append), (UInt128.One << 8 * name.Length) - 1))];

    /// <summary>
    /// Masks the values of JSON members, URL parameters and HTTP headers whose name ends in token, password, pwd, secret, authorization or
    /// cookie, and the password before a URL's host. Finds them however JSON and URLs escape them, also in JSON inside a JSON string.
    /// Null returns an empty string.
    /// </summary>
    public static string Mask(string? text)
    {
        if (string.IsNullOrEmpty(text))
            return "";
        string masked = MayNameSecret().IsMatch(text) ? MaskNamedValues(text) : text;
        return masked.Contains('@') ? UserPassword().Replace(masked, "$1" + Stars) : masked;
    }

    /// <summary>Masks a named value: completely if the name denotes a secret, otherwise only the secrets inside it.</summary>
    public static string Mask(string name, string? value)
    {
        UInt128 word = 0;
        var letters = new EscapedText(name);
        while (letters.Next())
            word = Append(word, letters.Char);
        return EndsInSecretName(word) ? Stars : Mask(value);
    }

    // Escapes can hide a name, but not \u00 and the percent sign.
    [GeneratedRegex("""token|password|pwd|secret|authorization|cookie|u00|%""", RegexOptions.IgnoreCase | RegexOptions.CultureInvariant)]
    private static partial Regex MayNameSecret();

    [GeneratedRegex("""(:(?:\\*/){2}[^/?#\s:@"\\]*:)[^/?#\s"\\]+(?=@)""", RegexOptions.CultureInvariant)]
    private static partial Regex UserPassword();

    /// <summary>Shifts a character into a word, which keeps its last 16 in lower case.</summary>
    private static UInt128 Append(UInt128 word, char c) => word << 8 | (c < 128 ? char.ToLowerInvariant(c) : 0u);

    private static bool EndsInSecretName(UInt128 word)
    {
        foreach (var (code, bits) in names)
        {
            if ((word & bits) == code)
                return true;
        }

        return false;
    }

    private static string MaskNamedValues(string text)
    {
        StringBuilder? masked = null;
        int copied = 0, stringLevel = OutsideStrings;
        UInt128 word = 0;
        var letters = new EscapedText(text);
        while (letters.Next())
        {
            if (letters.Char is '"' or ':' or '=' && EndsInSecretName(word) && FindValue(ref letters, stringLevel) is var (start, end) && end > start)
            {
                (masked ??= new StringBuilder(text.Length)).Append(text, copied, start - copied).Append(Stars);
                copied = end;
            }

            if (letters.Char == '"')
                stringLevel = letters.Level;
            else if (letters is { Char: '\n', Level: 0 })
                stringLevel = OutsideStrings;
            word = Append(word, letters.Char);
        }

        return masked == null ? text : masked.Append(text, copied, text.Length - copied).ToString();
    }

    /// <summary>Finds the value after a name, whose closing character was read last, and reads to its end.</summary>
    /// <param name="stringLevel">The level of the last quote before the name.</param>
    private static (int Start, int End)? FindValue(ref EscapedText letters, int stringLevel)
    {
        int level = letters.Level;
        EscapedText ahead = letters;
        if (letters.Char == '=')
        {
            if (!ahead.Next() || ahead.Char != '"' || EndsString(ahead))
                return (letters.End, EndOfParameter(ref letters, level));
            letters = ahead;
            return (ahead.End, EndOfString(ref letters, ahead.Level));
        }

        bool isMember = letters.Char == '"';
        if (isMember && !(ahead.NextVisible() && ahead.Char == ':'))
            return null;
        letters = ahead;
        if (!ahead.NextVisible())
            return null;
        if (ahead.Char != '"')
            return (ahead.Start, isMember ? EndOfMember(ref letters, level) : EndOfHeader(ref letters, stringLevel));
        letters = ahead;
        return (ahead.End, EndOfString(ref letters, ahead.Level));
    }

    private static int EndOfParameter(ref EscapedText letters, int level)
    {
        while (letters.Next())
        {
            if ((letters.Char is '&' or '#' or '"' || char.IsWhiteSpace(letters.Char)) && letters.IsOutsideUrlValue(level))
                return letters.Start;
        }

        return letters.End;
    }

    /// <summary>Whether a JSON string ends at a quote, as far as the next character shows.</summary>
    private static bool EndsString(EscapedText quote) => !quote.NextVisible() || quote.Char is ',' or '}' or ']';

    /// <summary>Reads to the end of the line, or of the JSON string that holds the header. The header can have quotes of its own.</summary>
    private static int EndOfHeader(ref EscapedText letters, int stringLevel)
    {
        while (letters.Next())
        {
            if (letters.Char is '\r' or '\n' || letters.Char == '"' && letters.Level <= stringLevel)
                return letters.Start;
        }

        return letters.End;
    }

    /// <summary>Reads to the closing quote, or to that of the string around it if the text is damaged.</summary>
    private static int EndOfString(ref EscapedText letters, int level)
    {
        while (letters.Next())
        {
            if (letters.Char == '"' && letters.Level <= level)
                return letters.Start;
        }

        return letters.End;
    }

    /// <summary>Reads a JSON object, array, number or literal.</summary>
    private static int EndOfMember(ref EscapedText letters, int level)
    {
        int depth = 0;
        while (letters.Next())
        {
            switch (letters.Char)
            {
                case '"' when letters.Level < level:
                    return letters.Start;
                case '"' when letters.Level == level:
                    EndOfString(ref letters, level);
                    break;
                case '{' or '[':
                    depth++;
                    break;
                case ',' or '}' or ']' when depth == 0:
                    return letters.Start;
                case '}' or ']' when --depth == 0:
                    return letters.End;
            }
        }

        return letters.End;
    }
}
