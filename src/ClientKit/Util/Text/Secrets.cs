using System.Text;

namespace ClientKit;

/// <summary>Hides the secrets in texts that go to a log.</summary>
internal static class Secrets
{
    private const string Key = "serverApiSecret";
    private const string Stars = "***";

    /// <summary>The JSON text with the service secret's value masked, also where the JSON stands inside a text of other JSON.</summary>
    public static string Mask(string? text)
    {
        if (text == null)
            return "";
        int found = text.IndexOf(Key, StringComparison.Ordinal);
        if (found < 0)
            return text;

        var masked = new StringBuilder(text.Length);
        int copied = 0;
        for (; found >= 0; found = text.IndexOf(Key, copied, StringComparison.Ordinal))
        {
            int start = ValueStart(text, found + Key.Length, out int backslashes);
            int end = backslashes < 0 ? LiteralEnd(text, start) : TextEnd(text, start, backslashes);
            masked.Append(text, copied, start - copied);
            if (end > start)
                masked.Append(Stars);
            copied = end;
        }

        return masked.Append(text, copied, text.Length - copied).ToString();
    }

    /// <summary>Where the value begins, behind its quote; the quote's backslashes say how deep the JSON is nested, -1 that there is none.</summary>
    private static int ValueStart(string text, int i, out int backslashes)
    {
        while (i < text.Length && text[i] is '\\' or '"')
            i++;
        while (i < text.Length && (text[i] == ':' || char.IsWhiteSpace(text[i])))
            i++;
        int quote = i;
        while (quote < text.Length && text[quote] == '\\')
            quote++;
        bool quoted = quote < text.Length && text[quote] == '"';
        backslashes = quoted ? quote - i : -1;
        return quoted ? quote + 1 : i;
    }

    private static int LiteralEnd(string text, int i)
    {
        while (i < text.Length && text[i] is not (',' or '}' or ']'))
            i++;
        return i;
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
