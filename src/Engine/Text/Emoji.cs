using System.Globalization;

namespace Engine.Text;

/// <summary>Finds emojis, which are drawn in colour and whose parts join into one.</summary>
internal static class Emoji
{
    /// <summary>Follows a character that is to be drawn as a coloured emoji.</summary>
    public const char ColorSelector = '\uFE0F';

    private const char TextSelector = '\uFE0E';

    /// <summary>The length of the emoji that the text starts with, including all that joins it; 0 for other characters.</summary>
    public static int LengthAt(ReadOnlySpan<char> text)
    {
        char first = text[0];
        bool isEmoji = first is >= '\uD83C' and <= '\uD83E' || text.Length > 1 && text[1] == ColorSelector || first is >= '\u231A' and < '\u2C00' && Icu.IsEmoji(first);
        if (!isEmoji)
            return 0;
        int length = StringInfo.GetNextTextElementLength(text);
        return text[..length].Contains(TextSelector) ? 0 : length;
    }
}
