using Engine.Application;

namespace Engine.Text;

/// <summary>The Unicode bidirectional algorithm: the direction of each character and the visual order of a line.</summary>
internal sealed unsafe class BidiOrder
{
    // The first strong character of a paragraph decides its direction; without any it runs left to right.
    private const byte DefaultLeftToRight = 0xFE;

    private static readonly delegate* unmanaged[Cdecl]<nint> open = (delegate* unmanaged[Cdecl]<nint>)Icu.Function("ubidi_open");
    private static readonly delegate* unmanaged[Cdecl]<nint, void> close = (delegate* unmanaged[Cdecl]<nint, void>)Icu.Function("ubidi_close");
    private static readonly delegate* unmanaged[Cdecl]<nint, char*, int, byte, byte*, int*, void> setText =
        (delegate* unmanaged[Cdecl]<nint, char*, int, byte, byte*, int*, void>)Icu.Function("ubidi_setPara");
    private static readonly delegate* unmanaged[Cdecl]<nint, int, int, nint, int*, void> setLine =
        (delegate* unmanaged[Cdecl]<nint, int, int, nint, int*, void>)Icu.Function("ubidi_setLine");
    private static readonly delegate* unmanaged[Cdecl]<nint, int*, byte*> getLevels = (delegate* unmanaged[Cdecl]<nint, int*, byte*>)Icu.Function("ubidi_getLevels");
    private static readonly delegate* unmanaged[Cdecl]<nint, int*, int*, void> getVisualMap =
        (delegate* unmanaged[Cdecl]<nint, int*, int*, void>)Icu.Function("ubidi_getVisualMap");
    private static readonly delegate* unmanaged[Cdecl]<nint, byte> getParagraphLevel = (delegate* unmanaged[Cdecl]<nint, byte>)Icu.Function("ubidi_getParaLevel");
    private static readonly delegate* unmanaged[Cdecl]<char*, int, int> getBaseDirection =
        (delegate* unmanaged[Cdecl]<char*, int, int>)Icu.Function("ubidi_getBaseDirection");
    private static bool hasWarned;

    private readonly nint whole, line;
    private byte[] levels = [];

    public BidiOrder()
    {
        if (getParagraphLevel != null)
            (whole, line) = (open(), open());
    }

    ~BidiOrder()
    {
        if (whole == 0)
            return;
        close(line);
        close(whole);
    }

    /// <summary>Whether a text needs the algorithm: whether it has a right-to-left letter or control character.</summary>
    public static bool IsNeeded(ReadOnlySpan<char> text)
    {
        foreach (char c in text)
        {
            if (c is >= '\u0590' and < '\u0900' or '\u200F' or '\u202B' or '\u202E' or '\u2067' or >= '\uD802' and <= '\uD803' or >= '\uD83A' and <= '\uD83B'
                or >= '\uFB1D' and < '\uFE00' or >= '\uFE70' and < '\uFEFF')
                return true;
        }

        return false;
    }

    /// <summary>Whether a paragraph runs to the left, which its first letter decides.</summary>
    public static bool IsRightToLeft(ReadOnlySpan<char> paragraph)
    {
        if (getBaseDirection == null || !IsNeeded(paragraph))
            return false;
        fixed (char* text = paragraph)
            return getBaseDirection(text, paragraph.Length) == 1;
    }

    /// <summary>
    /// Returns the level of each character, odd for right to left; empty if ICU is missing.
    /// The text must be pinned: <see cref="Arrange"/> reads it too.
    /// </summary>
    public ReadOnlySpan<byte> Resolve(char[] pinned, int length)
    {
        if (whole == 0)
        {
            if (!hasWarned)
                Log.Warning("Arabic and Hebrew texts are drawn from left to right, because the ICU library is missing. On Linux install the package libicu.");
            hasWarned = true;
            return [];
        }

        int error = 0;
        fixed (char* text = pinned)
            setText(whole, text, length, DefaultLeftToRight, null, &error);
        byte* found = getLevels(whole, &error);
        Check(error);
        if (levels.Length < length)
            levels = new byte[length * 2];
        new ReadOnlySpan<byte>(found, length).CopyTo(levels);
        return levels.AsSpan(0, length);
    }

    /// <summary>Writes the characters of a line from left to right, as indices relative to its start. Returns whether its paragraph runs right to left.</summary>
    public bool Arrange(int start, int end, Span<int> characters)
    {
        int error = 0;
        setLine(whole, start, end, line, &error);
        fixed (int* map = characters)
            getVisualMap(line, map, &error);
        Check(error);
        return (getParagraphLevel(line) & 1) != 0;
    }

    private static void Check(int error)
    {
        // Negative codes are warnings.
        if (error > 0)
            throw new InvalidOperationException($"ICU can't order the text: error {error}.");
    }
}
