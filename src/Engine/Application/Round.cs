using System.Buffers;

namespace Engine.Application;

/// <summary>
/// Enumerates a list that may change meanwhile: <c>foreach (var each in Round.Of(list))</c> yields what the list held at the start, less what has been
/// removed since. Allocates nothing.
/// </summary>
public static class Round
{
    public static Round<T> Of<T>(List<T> list, bool newestFirst = false) => new(list, newestFirst);
}

/// <summary>See <see cref="Round"/>.</summary>
public ref struct Round<T>
{
    private readonly List<T> list;
    private readonly T[] items;
    private readonly int count, step;
    private int index;

    internal Round(List<T> list, bool newestFirst)
    {
        this.list = list;
        count = list.Count;
        items = ArrayPool<T>.Shared.Rent(count);
        list.CopyTo(items);
        step = newestFirst ? -1 : 1;
        index = newestFirst ? count : -1;
    }

    public readonly T Current => items[index];

    public readonly Round<T> GetEnumerator() => this;

    public bool MoveNext()
    {
        do
        {
            index += step;
        }
        while ((uint)index < (uint)count && !IsListed());
        return (uint)index < (uint)count;
    }

    public readonly void Dispose() => ArrayPool<T>.Shared.Return(items, clearArray: true);

    // Usually the item is still in its place.
    private readonly bool IsListed() =>
        (index < list.Count && EqualityComparer<T>.Default.Equals(list[index], items[index])) || list.Contains(items[index]);
}
