using System.Text.RegularExpressions;

namespace KXSDK.Common;

/// <summary>Changes the case of the first letter of each key in a JSON string.</summary>
public static partial class KXJsonUtils
{
    /// <summary>Lower-cases the first letter of each key. One-letter keys and keys that aren't purely alphanumeric are left unchanged.</summary>
    public static string LowerFirst(string strJsonData) =>
        ChangeKeys(strJsonData, UpperWord(), static word => char.ToLowerInvariant(word[0]) + word[1..]);

    /// <summary>Upper-cases the first letter of each key, with the same exceptions as <see cref="LowerFirst"/>.</summary>
    public static string UpperFirst(string strJsonData) =>
        ChangeKeys(strJsonData, LowerWord(), static word => char.ToUpperInvariant(word[0]) + word[1..]);

    private static string ChangeKeys(string json, Regex words, Func<string, string> change)
    {
        string changed = json;
        foreach (Match key in Key().Matches(json))
            changed = changed.Replace(key.Value, words.Replace(key.Value, word => change(word.Value)), StringComparison.Ordinal);
        return changed;
    }

    [GeneratedRegex("""\"[a-zA-Z0-9]+\"\s*:""")]
    private static partial Regex Key();

    [GeneratedRegex("""\b[A-Z]\w+""")]
    private static partial Regex UpperWord();

    [GeneratedRegex("""\b[a-z]\w+""")]
    private static partial Regex LowerWord();
}
