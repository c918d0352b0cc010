using System.Text;
using System.Text.RegularExpressions;

namespace Engine.Application;

/// <summary>Keeps secrets out of logs and files.</summary>
public static partial class Secrets
{
    private const string Stars = "***";

    /// <summary>
    /// The text with the value of each JSON member masked whose name ends in token, password, pwd or secret,
    /// also where the JSON stands inside a text of other JSON, and the same in the parameters of addresses.
    /// </summary>
    public static string Mask(string? text)
    {
        if (text == null)
            return "";
        return SecretParameter().Replace(MaskMembers(text), "$1" + Stars);
    }

    /// <summary>The value of a JSON member that stands alone: masked as a whole when the name is that of a secret.</summary>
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
            // The backslashes before a quote say how deep its JSON is nested.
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

    /// <summary>Where an object, a list, a number or a word ends.</summary>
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

    // Quotes of the value itself have more backslashes than the closing one, by an odd number of the level's own.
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
