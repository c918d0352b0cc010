using System.Text;
using System.Text.RegularExpressions;

namespace Engine.Application;

/// <summary>Keeps secrets out of logs and files.</summary>
public static partial class Secrets
{
    private const string Stars = "***";

    /// <summary>
    /// Masks the values of JSON members and URL parameters whose name ends in token, password, pwd or secret,
    /// including those in JSON that is nested inside a JSON string. Null returns an empty string.
    /// </summary>
    public static string Mask(string? text)
    {
        if (text == null)
            return "";
        return SecretParameter().Replace(MaskMembers(text), "$1" + Stars);
    }

    /// <summary>Masks a named value: completely if the name denotes a secret, otherwise only the secrets inside it.</summary>
    public static string Mask(string name, string? value) => SecretName().IsMatch(name + "\":") ? Stars : Mask(value);

    [GeneratedRegex("""(?:token|password|pwd|secret)(\\*")\s*:\s*""", RegexOptions.IgnoreCase | RegexOptions.CultureInvariant)]
    private static partial Regex SecretName();

    [GeneratedRegex("""([?&#][\w.-]*(?:token|password|pwd|secret)=)[^&#\s"\\]+""", RegexOptions.IgnoreCase | RegexOptions.CultureInvariant)]
    private static partial Regex SecretParameter();

    private static string MaskMembers(string text)
    {
        Match name = SecretName().Match(text);
        if (!name.Success)
            return text;

        var masked = new StringBuilder(text.Length);
        int copied = 0;
        while (name.Success)
        {
            int start = name.Index + name.Length;
            // The number of backslashes before the quote shows how deeply this JSON is nested in strings.
            int backslashes = name.Groups[1].Length - 1;
            bool isText = IsQuote(text, start, backslashes);
            if (isText)
                start += backslashes + 1;
            int end = isText ? TextEnd(text, start, backslashes) : ValueEnd(text, start, backslashes);
            masked.Append(text, copied, start - copied);
            if (end > start)
                masked.Append(Stars);
            copied = end;
            name = SecretName().Match(text, end);
        }

        return masked.Append(text, copied, text.Length - copied).ToString();
    }

    private static bool IsQuote(string text, int i, int backslashes)
    {
        int quote = i + backslashes;
        return quote < text.Length && text[quote] == '"' && text.AsSpan(i, backslashes).IndexOfAnyExcept('\\') < 0;
    }

    /// <summary>Returns the index just past a JSON object, array, number or literal.</summary>
    private static int ValueEnd(string text, int i, int backslashes)
    {
        int depth = 0;
        while (i < text.Length)
        {
            if (IsQuote(text, i, backslashes))
            {
                i = TextEnd(text, i + backslashes + 1, backslashes) + backslashes + 1;
                continue;
            }

            char c = text[i];
            if (depth == 0 && c is ',' or '}' or ']')
                return i;
            i++;
            if (c is '{' or '[')
                depth++;
            else if (c is '}' or ']' && --depth == 0)
                return i;
        }

        return text.Length;
    }

    // Finds the closing quote of a string. A quote inside the string has an odd number of extra escapes at this nesting level.
    private static int TextEnd(string text, int start, int backslashes)
    {
        int run = 0;
        for (int i = start; i < text.Length; i++)
        {
            if (text[i] == '"' && run >= backslashes && (run - backslashes) % (2 * (backslashes + 1)) == 0)
                return i - backslashes;
            run = text[i] == '\\' ? run + 1 : 0;
        }

        return text.Length;
    }
}
