using Engine.Application;

namespace Package.Runtime.CommonUtils;

/// <summary>
/// Splits a JSON object into its top-level values as raw text: nested objects and arrays stay whole, and strings lose their quotes
/// but keep their escapes. Malformed input never throws; it only leaves values missing or incomplete.
/// </summary>
public sealed class JsonParserEZ
{
    private readonly Dictionary<string, string> values = [];

    public JsonParserEZ(string? jsonString)
    {
        ReadOnlySpan<char> json = jsonString.AsSpan().Trim();
        if (json is not ['{', .., '}'])
        {
            Log.Error("Invalid JSON string");
            return;
        }

        Parse(json[1..^1].Trim());
    }

    /// <summary>The raw text of a top-level value, or null if the key is missing. A JSON null is returned as "null".</summary>
    public string? this[string key] => values.GetValueOrDefault(key);

    /// <summary>Writes every pair to the log, secrets masked.</summary>
    public void PrintAllPairs()
    {
        foreach (var (key, value) in values)
        {
            Log.Info("Key: " + key);
            Log.Info("Value: " + Secrets.Mask(key, value));
            Log.Info("---");
        }
    }

    private void Parse(ReadOnlySpan<char> text)
    {
        string? key = null;
        int valueStart = 0, depth = 0, backslashes = 0;
        bool inString = false;
        for (int i = 0; i < text.Length; i++)
        {
            char c = text[i];
            if (c == '\\')
            {
                backslashes++;
                continue;
            }

            // Only an odd number of preceding backslashes escapes this character.
            bool escaped = backslashes % 2 == 1;
            backslashes = 0;
            if (c == '"' && !escaped)
            {
                inString = !inString;
                if (!inString && depth == 0 && key == null)
                    key = text[(valueStart + 1)..i].ToString();
                continue;
            }

            if (inString)
                continue;
            switch (c)
            {
                case ':' when depth == 0 && key != null:
                    valueStart = SkipWhitespace(text, i + 1);
                    break;
                case '{' or '[':
                    if (depth == 0 && key != null)
                        valueStart = i;
                    depth++;
                    break;
                case '}' or ']':
                    depth--;
                    if (depth == 0 && key != null)
                    {
                        values[key] = text[valueStart..(i + 1)].ToString();
                        key = null;
                    }

                    break;
                case ',' when depth == 0:
                    if (key != null)
                        values[key] = Unquote(text[valueStart..i]);
                    valueStart = SkipWhitespace(text, i + 1);
                    key = null;
                    break;
            }
        }

        if (key != null && valueStart < text.Length)
            values[key] = Unquote(text[valueStart..]);
    }

    private static int SkipWhitespace(ReadOnlySpan<char> text, int i)
    {
        while (i < text.Length && char.IsWhiteSpace(text[i]))
            i++;
        return i;
    }

    private static string Unquote(ReadOnlySpan<char> value)
    {
        value = value.Trim();
        return (value is ['"', .., '"'] ? value[1..^1] : value).ToString();
    }
}
