using System.Buffers;

namespace Engine.Text;

/// <summary>
/// Finds the quotation marks, dashes and ellipses of Chinese text. They share their characters with European ones,
/// but are wider and centred, so they must come from the Chinese font.
/// </summary>
internal sealed class ChinesePunctuation
{
    private static readonly SearchValues<char> shared = SearchValues.Create("—―‘’“”‥…");

    private readonly List<int> found = [];

    /// <summary>Searches a text, for the following calls of <see cref="IsChinese"/>.</summary>
    public void Read(ReadOnlySpan<char> text)
    {
        found.Clear();
        int first = text.IndexOfAny(shared);
        if (first < 0)
            return;
        bool? isChinese = null;
        int openQuotes = 0;
        for (int i = 0; i < text.Length; i++)
        {
            if (i < first || !shared.Contains(text[i]))
            {
                isChinese = KindOf(text[i]) ?? isChinese;
                continue;
            }

            // Kept, so that a long row of dashes doesn't search the rest of the text for each.
            bool isWide = isChinese ??= StartsChinese(text[i..]);
            if (text[i] is '“' or '‘')
            {
                openQuotes += isWide ? 1 : 0;
            }
            else if (text[i] is '”' or '’' && openQuotes > 0 && (i + 1 == text.Length || KindOf(text[i + 1]) != false))
            {
                // Quoted Latin words in a Chinese sentence; but not an apostrophe in them.
                isWide = true;
                openQuotes--;
            }

            if (isWide)
                found.Add(i);
        }
    }

    /// <summary>Whether the character at an index is Chinese punctuation.</summary>
    public bool IsChinese(int index) => found.BinarySearch(index) >= 0;

    private static bool StartsChinese(ReadOnlySpan<char> text)
    {
        foreach (char c in text)
        {
            if (KindOf(c) is { } kind)
                return kind;
        }

        return false;
    }

    /// <summary>True for a Chinese or Japanese character, false for another letter or digit, null for the rest.</summary>
    private static bool? KindOf(char c) => c is >= '\u3040' and < '\uA000' or >= '\uF900' and < '\uFB00' ? true : char.IsLetterOrDigit(c) ? false : null;
}
