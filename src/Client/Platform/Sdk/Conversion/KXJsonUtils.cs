using System.Text.RegularExpressions;

namespace KXSDK.Common;

/// <summary>Changes the case in which the keys of a JSON text begin.</summary>
public static partial class KXJsonUtils
{
    /// <summary>Keys of one letter, or with other characters than letters and digits, stay as they are.</summary>
    public static string LowerFirst(string strJsonData) =>
        ChangeKeys(strJsonData, UpperWord(), static word => char.ToLowerInvariant(word[0]) + word[1..]);

    /// <summary>The other way round.</summary>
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
