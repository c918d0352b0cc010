namespace QUON.Common;

public static class ListExtension
{
    /// <summary>Takes the last element off.</summary>
    public static T Pop<T>(this List<T> list)
    {
        T last = list[^1];
        list.RemoveAt(list.Count - 1);
        return last;
    }
}
