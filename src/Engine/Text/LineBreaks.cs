namespace Engine.Text;

/// <summary>Line-breaking rules: a line may break after spaces and hyphens, and around CJK characters.</summary>
internal static class LineBreaks
{
    /// <summary>The object replacement character, which stands for an inline image.</summary>
    public const int InlineImage = 0xFFFC;

    /// <summary>Separates the words of Thai and other texts that are written without spaces.</summary>
    public const char ZeroWidthSpace = '\u200B';

    // Closing punctuation never starts a line; opening punctuation never ends one.
    private const string Closing = "!%),.:;?]}¢°·’”†‡›℃∶、。〃〉》」』】〕〗〞︰︱︳﹐﹑﹒﹔﹕﹖﹗﹚﹜﹞！＂％＇），．：；？］｀｜｝～〜々・ーぁぃぅぇぉっゃゅょゎァィゥェォッャュョヮ…—";
    private const string Opening = "([{£¥‘“‹〈《「『【〔〖〝﹙﹛﹝＄（．［｛￡￥$";

    public static bool IsAllowed(int before, int after)
    {
        if (after is ' ' or '\t')
            return false;
        if (before is ' ' or '\t' or 0x3000 or ZeroWidthSpace)
            return true;
        if (before < 0x10000 && Opening.Contains((char)before) || after < 0x10000 && Closing.Contains((char)after))
            return false;
        if (before == '-')
            return !char.IsAsciiDigit((char)Math.Min(after, 0xFFFF));
        return IsWide(before) || IsWide(after);
    }

    private static bool IsWide(int codePoint) => codePoint is >= 0x2E80 and < 0xA4D0 or >= 0xAC00 and < 0xD7B0 or >= 0xF900 and < 0xFB00
        or >= 0xFE30 and < 0xFE70 or >= 0xFF00 and < 0xFFF0 or InlineImage or >= 0x1F300 and < 0x1FB00 or >= 0x20000 and < 0x40000;
}
