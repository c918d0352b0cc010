namespace Tovin.Extension;

public static class FlagsExtension
{
    public enum FlagsRangeType
    {
        Included,
        Excluded,
    }

    /// <summary>True when the two share at least one bit.</summary>
    public static bool ContainsFlag(int flags, int target) => (flags & target) != 0;

    public static void AddFlag(ref int flags, int add) => flags |= add;

    public static void RemoveFlag(ref int flags, int remove) => flags &= ~remove;

    /// <summary>Clears the bits of <paramref name="target"/>, then sets those of <paramref name="value"/>.</summary>
    public static void OverwriteFlag(ref int flags, int target, int value) => flags = (flags & ~target) | value;

    public static int GetFlagsOnCount(int flags) => BitOperations.PopCount((uint)flags);

    /// <summary>The mask of the bits from one index to the other, both included, or its complement.</summary>
    public static int GetFlagsRange(int minIndex, int maxIndex, FlagsRangeType rangeType)
    {
        int mask = 0;
        for (long i = minIndex; i <= maxIndex && mask != -1; i++)
            mask |= 1 << (int)i;
        return rangeType switch
        {
            FlagsRangeType.Included => mask,
            FlagsRangeType.Excluded => ~mask,
            _ => 0,
        };
    }

    /// <summary>The lowest set bit; zero and negative values are returned unchanged.</summary>
    public static int GetFirstFlag(int flags) => flags <= 0 ? flags : flags & -flags;
}
