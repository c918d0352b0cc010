using System.Globalization;

namespace Engine.Ui;

/// <summary>Caret movement by grapheme cluster and by word.</summary>
internal static class CaretMovement
{
    // How far Previous looks back, in code units; real grapheme clusters are shorter.
    private const int MaxClusterLength = 32;

    /// <summary>Clamps an index to the text and moves it out of the middle of a surrogate pair.</summary>
    public static int Within(string text, int index)
    {
        index = Math.Min(index, text.Length);
        return index > 0 && index < text.Length && char.IsSurrogatePair(text[index - 1], text[index]) ? index - 1 : index;
    }

    public static int Next(string text, int index) =>
        index >= text.Length ? text.Length : index + StringInfo.GetNextTextElementLength(text.AsSpan(index));

    public static int Previous(string text, int index)
    {
        int at = Math.Max(0, index - MaxClusterLength);
        if (at > 0 && char.IsLowSurrogate(text[at]))
            at--;
        while (true)
        {
            int next = Next(text, at);
            if (next >= index || next == at)
                return Math.Min(at, index);
            at = next;
        }
    }

    public static int NextWord(string text, int index)
    {
        while (index < text.Length && IsInWord(text[index]))
            index++;
        while (index < text.Length && !IsInWord(text[index]))
            index++;
        return index;
    }

    public static int PreviousWord(string text, int index)
    {
        while (index > 0 && !IsInWord(text[index - 1]))
            index--;
        while (index > 0 && IsInWord(text[index - 1]))
            index--;
        return index;
    }

    public static (int Start, int End) WordAt(string text, int index)
    {
        int start = index, end = index;
        while (start > 0 && IsInWord(text[start - 1]))
            start--;
        while (end < text.Length && IsInWord(text[end]))
            end++;
        return (start, end);
    }

    private static bool IsInWord(char c) => char.IsLetterOrDigit(c) || char.IsSurrogate(c) || c == '_';
}
