using System.Globalization;

namespace Engine.Application;

/// <summary>
/// Reads text character by character through any depth of JSON and URL escapes: a quote may be spelled ", \", \\\", \u0022, \\u0022 or %22.
/// </summary>
internal ref struct EscapedText(ReadOnlySpan<char> text)
{
    private const int UrlLevel = 64;

    private readonly ReadOnlySpan<char> text = text;

    public char Char { get; private set; }

    /// <summary>How often the character was escaped by JSON, plus <see cref="UrlLevel"/> for each time by a URL.</summary>
    public int Level { get; private set; }

    /// <summary>The index where the character begins, with its own escapes.</summary>
    public int Start { get; private set; }

    public int End { get; private set; }

    /// <summary>Whether the character is a separator for a URL whose parameters have the given level, and not part of a value.</summary>
    public readonly bool IsOutsideUrlValue(int level) => Level / UrlLevel <= level / UrlLevel;

    public bool Next()
    {
        if (End == text.Length)
            return false;
        int runStart = End, start, urlLevel = 0, level = 0;
        long backslashes = 0;
        bool isPlainRun = true;
        char c;
        while (true)
        {
            start = End;
            c = ReadThroughUrl(out int charLevel);
            // URLs escape the backslash of \u0022, but not its letter and digits.
            urlLevel = Math.Max(urlLevel, charLevel);
            if (c == 'u' && backslashes > 0 && TryReadHex(4, out int code))
            {
                c = (char)code;
                if (c != '\\')
                {
                    // An even number of backslashes escapes the escape itself.
                    level = BitOperations.TrailingZeroCount(backslashes);
                    break;
                }

                // \u005c stands for two backslashes, at whatever depth it is an escape.
                backslashes += (backslashes & -backslashes) - 1;
            }

            if (c != '\\' || End == text.Length)
                break;
            isPlainRun &= End == start + 1;
            backslashes++;
        }

        // Each level of JSON turns n backslashes before a quote into 2n + 1.
        level += BitOperations.TrailingZeroCount(~(backslashes >> level));
        Start = isPlainRun ? start - (int)(backslashes & ((1L << level) - 1)) : runStart;
        Level = level + urlLevel;
        Char = backslashes > 0 && c is 'n' or 'r' && level > 0 ? '\n' : c;
        return true;
    }

    /// <summary>Reads on to the next character that isn't white space.</summary>
    public bool NextVisible()
    {
        while (Next())
        {
            if (!char.IsWhiteSpace(Char))
                return true;
        }

        return false;
    }

    private char ReadThroughUrl(out int level)
    {
        level = 0;
        char c = text[End++];
        if (c != '%')
            return c;
        int afterPercent = End;
        int depth = 1;
        for (; text[End..].StartsWith("25"); End += 2)
            depth++;
        if (TryReadHex(2, out int code))
        {
            level = depth * UrlLevel;
            return (char)code;
        }

        End = afterPercent;
        return c;
    }

    private bool TryReadHex(int digits, out int code)
    {
        code = 0;
        if (End + digits > text.Length || !int.TryParse(text.Slice(End, digits), NumberStyles.AllowHexSpecifier, CultureInfo.InvariantCulture, out code))
            return false;
        End += digits;
        return true;
    }
}
