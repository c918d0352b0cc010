using System.Globalization;

namespace Engine.Text;

/// <summary>Caret movement by grapheme cluster and by word.</summary>
internal static class CaretMovement
{
    // How far a search for the start of a cluster looks back, in code units; real grapheme clusters are shorter.
    private const int MaxClusterLength = 32;

    private const char ZeroWidthJoiner = '\u200D';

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
        while (at > 0 && IsJoined(text, at))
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

    /// <summary>
    /// Whether an index can lie inside a character, or between two flags: these are pairs of equal parts,
    /// so only from the start of a row of them is it clear which belong together.
    /// </summary>
    private static bool IsJoined(ReadOnlySpan<char> text, int index)
    {
        char before = text[index - 1], first = text[index], second = index + 1 < text.Length ? text[index + 1] : '\0';
        return first switch
        {
            ZeroWidthJoiner => true,
            // Flag parts and skin colours.
            '\uD83C' => before == ZeroWidthJoiner || second is >= '\uDDE6' and <= '\uDDFF' or >= '\uDFFB' and <= '\uDFFF',
            // The letters of a region's flag.
            '\uDB40' => true,
            _ => before == ZeroWidthJoiner || char.IsSurrogatePair(before, first)
                || char.GetUnicodeCategory(first) is UnicodeCategory.NonSpacingMark or UnicodeCategory.EnclosingMark or UnicodeCategory.SpacingCombiningMark,
        };
    }

    private static bool IsInWord(char c) => char.IsLetterOrDigit(c) || char.IsSurrogate(c) || c == '_';
}
