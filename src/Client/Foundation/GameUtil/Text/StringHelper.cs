using System.Text.RegularExpressions;
using QUON.GameUtil.ErrCode;

namespace QUON.GameUtil.Str;

/// <summary>String helpers that compare ordinally and return a <see cref="CErrCode"/>.</summary>
public static class StringHelper
{
    public static int ReplaceFirst(string? srcStr, string? oldValue, string? newValue, out string result, int startIndex = 0)
    {
        result = srcStr ?? "";
        if (result.Length == 0)
            return CErrCode.ERR_BASE_STRING_INPUT_ERROR;
        if (string.IsNullOrEmpty(oldValue))
            return CErrCode.ERR_BASE_STRING_OLDVALUE_ERROR;
        if (result.Length < oldValue.Length)
            return CErrCode.ERR_BASE_STRING_OLDVALUE_LENGTH_ERROR;
        int at = Find(result, oldValue, startIndex);
        if (at < 0)
            return CErrCode.ERR_BASE_STRING_NOTMATCH_ERROR;
        result = string.Concat(result.AsSpan(0, at), newValue, result.AsSpan(at + oldValue.Length));
        return CErrCode.ERR_CommonSuccess;
    }

    /// <summary>Counts how often <paramref name="mark"/> can be removed until none is left, so "aabb" contains "ab" twice.</summary>
    public static int CountString(string? srcStr, string? mark, out int count, int startIndex = 0)
    {
        count = 0;
        if (string.IsNullOrEmpty(srcStr) || string.IsNullOrEmpty(mark))
            return CErrCode.ERR_BASE_STRING_PARAMETER_ERROR;
        for (int at; (at = Find(srcStr, mark, startIndex)) >= 0; count++)
            srcStr = srcStr.Remove(at, mark.Length);
        return CErrCode.ERR_CommonSuccess;
    }

    /// <summary>Cuts the string at the last occurrence of <paramref name="mark"/>; without one it is unchanged.</summary>
    public static int DelLastChar(string? srcStr, string? mark, out string result)
    {
        result = srcStr ?? "";
        if (result.Length == 0)
            return CErrCode.ERR_BASE_STRING_INPUT_ERROR;
        int at = string.IsNullOrEmpty(mark) ? -1 : result.LastIndexOf(mark, StringComparison.Ordinal);
        if (at >= 0)
            result = result[..at];
        return CErrCode.ERR_CommonSuccess;
    }

    /// <summary>Returns 0 when the regular expression matches anywhere in the value.</summary>
    public static int QuickValidate(string _express, string? _value)
    {
        if (_value == null)
            return CErrCode.ERR_BASE_STRING_PARAMETER_ERROR;
        if (_value.Length == 0)
            return CErrCode.ERR_BASE_STRING_PARAMETER_LENGTH_ERROR;
        return Regex.IsMatch(_value, _express) ? CErrCode.ERR_CommonSuccess : CErrCode.ERR_BASE_STRING_NOTMATCH_ERROR;
    }

    private static int Find(string text, string part, int from) =>
        from > text.Length ? -1 : text.IndexOf(part, Math.Max(from, 0), StringComparison.Ordinal);
}
