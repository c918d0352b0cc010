using System.Globalization;

namespace Engine.Text;

/// <summary>Caret movement by grapheme cluster and by word.</summary>
internal static class CaretMovement
{
    // How far a search for the start of a cluster looks back, in code units; real grapheme clusters are shorter.
    private const int MaxClusterLength = 32;

    /// <summary>Clamps an index to the text and moves it out of the middle of a cluster, to its start.</summary>
    public static int Within(ReadOnlySpan<char> text, int index)
    {
        if (index >= text.Length)
            return text.Length;
        int start = index <= 0 ? 0 : Previous(text, index);
        return Next(text, start) <= index ? index : start;
    }

    /// <summary>Moves an index out of the middle of a cluster, to its end.</summary>
    public static int After(ReadOnlySpan<char> text, int index)
    {
        int start = Within(text, index);
        return start < index ? Next(text, start) : start;
    }

    public static int Next(ReadOnlySpan<char> text, int index) =>
        index >= text.Length ? text.Length : index + StringInfo.GetNextTextElementLength(text[index..]);

    public static int Previous(ReadOnlySpan<char> text, int index)
    {
        int at = Math.Max(0, index - MaxClusterLength);
        // Flags are pairs of equal parts: only from the start of a row of them is it clear which belong together.
        while (at > 0 && (char.IsSurrogate(text[at]) || char.IsSurrogate(text[at - 1])))
            at--;
        while (true)
        {
            int next = Next(text, at);
            if (next >= index || next == at)
                return Math.Min(at, index);
            at = next;
        }
    }

    public static int NextWord(ReadOnlySpan<char> text, int index)
    {
        while (index < text.Length && IsInWord(text[index]))
            index = Next(text, index);
        while (index < text.Length && !IsInWord(text[index]))
            index = Next(text, index);
        return index;
    }

    public static int PreviousWord(ReadOnlySpan<char> text, int index)
    {
        while (index > 0 && Previous(text, index) is var start && !IsInWord(text[start]))
            index = start;
        while (index > 0 && Previous(text, index) is var start && IsInWord(text[start]))
            index = start;
        return index;
    }

    public static (int Start, int End) WordAt(ReadOnlySpan<char> text, int index)
    {
        int start = index, end = index;
        while (start > 0 && Previous(text, start) is var before && IsInWord(text[before]))
            start = before;
        while (end < text.Length && IsInWord(text[end]))
            end = Next(text, end);
        return (start, end);
    }

    private static bool IsInWord(char c) => char.IsLetterOrDigit(c) || char.IsSurrogate(c) || c == '_';
}
