namespace Plugins.ORVKStageMailSDK;

/// <summary>Stack-like access to lists. An empty list or a bad index throws <see cref="ArgumentOutOfRangeException"/>.</summary>
public static class ListExtension
{
    public static T Pop<T>(this List<T> list, int index = 0)
    {
        T element = list[index];
        list.RemoveAt(index);
        return element;
    }

    public static T PopLast<T>(this List<T> list) => list.Pop(list.Count - 1);

    public static T lastData<T>(this List<T> list) => list[^1];
}
