namespace QUON.Common;

public static class ListExtension
{
    /// <summary>Removes and returns the last element; throws when the list is empty.</summary>
    public static T Pop<T>(this List<T> list)
    {
        T last = list[^1];
        list.RemoveAt(list.Count - 1);
        return last;
    }
}
