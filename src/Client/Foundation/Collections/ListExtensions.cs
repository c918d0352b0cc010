namespace QUON.Util;

public static class ListExtensions
{
    /// <summary>Empties the list and keeps its capacity.</summary>
    public static void ClearFast<T>(this List<T> list) => list.Clear();

    /// <summary>Copies the list into an exact-length array from <see cref="ArrayPool{T}"/>, which the caller releases.</summary>
    public static T[] ToArrayFromPool<T>(this List<T> list)
    {
        T[] array = ArrayPool<T>.ClaimWithExactLength(list.Count);
        list.CopyTo(array);
        return array;
    }
}
