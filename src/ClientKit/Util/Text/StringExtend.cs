using System.Text;
using System.Text.Json;
using System.Text.RegularExpressions;

namespace Plugins.OrvkUtilSDK;

/// <summary>Extension methods that check and convert strings.</summary>
public static partial class StringExtend
{
    private const string TAG = nameof(StringExtend);

    public static bool IsNullOrEmpty(this string? s) => string.IsNullOrEmpty(s);

    public static bool IsNotNullAndEmpty(this string? s) => !string.IsNullOrEmpty(s);

    /// <summary>Whether the text is made of the digits 0 to 9 only.</summary>
    public static bool IsPureNumber(this string? s) => !string.IsNullOrEmpty(s) && s.All(char.IsAsciiDigit);

    /// <summary>Whether the text is made of tags such as "[smile]" only.</summary>
    public static bool IsPureEmoji(this string? s) => !string.IsNullOrEmpty(s) && EmojiTag().Replace(s, "").Length == 0;

    /// <summary>Replaces backslashes with forward slashes.</summary>
    public static string? RegPath(this string? path) => path?.Replace('\\', '/');

    public static bool IsUrl(this string? str)
    {
        try
        {
            return HttpUrl().IsMatch(str!);
        }
        catch (ArgumentNullException e)
        {
            Error("IsUrl:", e.ToString());
            return false;
        }
    }

    public static string? ToBase64(this string? str)
    {
        if (string.IsNullOrEmpty(str))
            return str;
        try
        {
            return Convert.ToBase64String(Encoding.UTF8.GetBytes(str));
        }
        catch (Exception e)
        {
            Error(TAG, $"ToBase64,exception:{e}");
            return "";
        }
    }

    public static string? FromBase64(this string? str)
    {
        if (string.IsNullOrEmpty(str))
            return str;
        try
        {
            return Encoding.UTF8.GetString(Convert.FromBase64String(str));
        }
        catch (FormatException e)
        {
            Error(TAG, $"FromBase64,exception:{e}");
            return "";
        }
    }

    /// <summary>Pretty-prints JSON with four-space indentation. Invalid JSON, or JSON that contains a null, is returned unchanged.</summary>
    public static string? FormatJsonString(this string? str)
    {
        if (string.IsNullOrEmpty(str))
            return str;
        try
        {
            using JsonDocument tree = JsonDocument.Parse(str);
            if (tree.RootElement.ValueKind == JsonValueKind.Null)
                return str;
            var text = new StringBuilder(str.Length * 2);
            Format(tree.RootElement, 0, text);
            return text.ToString();
        }
        catch (Exception e) when (e is JsonException or FormatException or InvalidOperationException)
        {
            Error("FormatJsonString", e.ToString());
            return str;
        }
    }

    private static void Format(JsonElement value, int level, StringBuilder text)
    {
        switch (value.ValueKind)
        {
            case JsonValueKind.Null:
                throw new FormatException("A JSON null has no formatted text.");
            case JsonValueKind.String:
                text.Append('"').Append(Escape(value.GetString()!)).Append('"');
                break;
            case JsonValueKind.Array:
                text.Append("[\n");
                string separator = "";
                foreach (JsonElement element in value.EnumerateArray())
                {
                    text.Append(separator).Append(' ', 4 * (level + 1));
                    Format(element, level + 1, text);
                    separator = ",\n";
                }

                text.Append('\n').Append(' ', 4 * level).Append(']');
                break;
            case JsonValueKind.Object:
                text.Append("{\n");
                separator = "";
                foreach (JsonProperty member in value.EnumerateObject())
                {
                    text.Append(separator).Append(' ', 4 * (level + 1)).Append('"').Append(member.Name).Append("\": ");
                    Format(member.Value, level + 1, text);
                    separator = ",\n";
                }

                text.Append('\n').Append(' ', 4 * level).Append('}');
                break;
            default:
                text.Append(value.GetRawText());
                break;
        }
    }

    private static string Escape(string text)
    {
        var escaped = new StringBuilder(text.Length);
        foreach (char c in text)
        {
            _ = c switch
            {
                '\b' => escaped.Append("\\b"),
                '\t' => escaped.Append("\\t"),
                '\n' => escaped.Append("\\n"),
                '\f' => escaped.Append("\\f"),
                '\r' => escaped.Append("\\r"),
                '"' or '\\' => escaped.Append('\\').Append(c),
                _ => escaped.Append(c),
            };
        }

        return escaped.ToString();
    }

    private static void Error(string tag, string message) => ORVKUtilSDKLog.Error(GlobalValue.UTILSDK_PACKAGE_NAME, tag, message);

    [GeneratedRegex(@"\[(?<str>\w+)\]")]
    private static partial Regex EmojiTag();

    [GeneratedRegex(@"^http(s)?://([\w-]+\.)+[\w-]+")]
    private static partial Regex HttpUrl();
}
