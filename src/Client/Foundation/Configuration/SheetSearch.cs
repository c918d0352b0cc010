namespace QUON.Common.Config;

/// <summary>The binary search shared by id sheets and key sheets.</summary>
internal static class SheetSearch
{
    /// <summary>
    /// The index of a key in a sorted column, or -1. Not Array.BinarySearch: that rounds the midpoint the other way, and existing
    /// tables rely on which of two rows with the same key is found.
    /// </summary>
    public static int IndexOf<T>(T[] keys, int count, T key, IComparer<T> comparer)
    {
        for (int low = 0, high = count; low < high;)
        {
            int middle = (low + high) >>> 1;
            int order = comparer.Compare(keys[middle], key);
            if (order == 0)
                return middle;
            if (order < 0)
                low = middle + 1;
            else
                high = middle;
        }

        return -1;
    }
}
