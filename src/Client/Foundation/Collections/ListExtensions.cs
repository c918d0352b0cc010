namespace QUON.Util;

public static class ListExtensions
{
    /// <summary>Empties the list and keeps its room.</summary>
    public static void ClearFast<T>(this List<T> list) => list.Clear();

    /// <summary>The elements in a pooled array of exactly that length.</summary>
    public static T[] ToArrayFromPool<T>(this List<T> list)
    {
        T[] array = ArrayPool<T>.ClaimWithExactLength(list.Count);
        list.CopyTo(array);
        return array;
    }
}
