using System.Collections;

/// <summary>A list that exposes its backing array, so that hot loops can index it directly.</summary>
public class BetterList<T> : IList<T>
{
    private const int InitialCapacity = 32;

    /// <summary>The backing array; null until the first element is added. Slots from <see cref="size"/> on may hold stale elements.</summary>
    public T[]? buffer;
    public int size;

    /// <summary>Returns more than 0 when <paramref name="left"/> sorts after <paramref name="right"/>.</summary>
    public delegate int CompareFunc(T left, T right);

    public int Count => size;

    bool ICollection<T>.IsReadOnly => false;

    /// <summary>Indexes the backing array without checking against <see cref="Count"/>.</summary>
    public T this[int i]
    {
        get => buffer![i];
        set => buffer![i] = value;
    }

    public void Add(T item)
    {
        GrowIfFull();
        buffer[size++] = item;
    }

    /// <summary>Inserts the item, or appends it when the index is out of range.</summary>
    public void Insert(int index, T item)
    {
        if (index < 0 || index >= size)
        {
            Add(item);
            return;
        }

        GrowIfFull();
        Array.Copy(buffer, index, buffer, index + 1, size - index);
        buffer[index] = item;
        size++;
    }

    /// <summary>Always false for null, even when the list holds null.</summary>
    public bool Contains(T item) => IndexOf(item) >= 0;

    /// <summary>Always -1 for null, even when the list holds null.</summary>
    public int IndexOf(T item) => item == null ? -1 : Find(item);

    /// <summary>Removes the first equal element. Unlike <see cref="IndexOf"/>, this matches null.</summary>
    public bool Remove(T item)
    {
        int index = Find(item);
        RemoveAt(index);
        return index >= 0;
    }

    public void RemoveAt(int index)
    {
        if (buffer == null || index < 0 || index >= size)
            return;
        size--;
        Array.Copy(buffer, index + 1, buffer, index, size - index);
        buffer[size] = default!;
    }

    /// <summary>Sets the count to 0. The backing array still references the old elements.</summary>
    public void Clear() => size = 0;

    /// <summary>Empties the list and drops its backing array.</summary>
    public void Release()
    {
        size = 0;
        buffer = null;
    }

    public T Pop()
    {
        T last = Peek();
        buffer![--size] = default!;
        return last;
    }

    public T Peek() => buffer != null && size != 0 ? buffer[size - 1] : throw new StackOverflowException("The list is empty.");

    /// <summary>Trims the backing array and returns it, not a copy. Null when the list is empty.</summary>
    public T[]? ToArray()
    {
        if (size <= 0)
            buffer = null;
        else if (size < buffer!.Length)
            Array.Resize(ref buffer, size);
        return buffer;
    }

    public void CopyTo(T[] array, int arrayIndex) => Array.Copy(buffer!, 0, array, arrayIndex, size);

    /// <summary>A stable bubble sort; an already sorted list takes one pass.</summary>
    public void Sort(CompareFunc comparer)
    {
        int start = 0;
        bool changed = true;
        // A comparer that never finds elements equal would swap them forever.
        for (int passes = size; passes > 0 && changed && start < size - 1; passes--)
        {
            changed = false;
            int next = start;
            for (int i = start; i < size - 1; i++)
            {
                if (comparer(buffer![i], buffer[i + 1]) > 0)
                {
                    (buffer[i], buffer[i + 1]) = (buffer[i + 1], buffer[i]);
                    changed = true;
                }
                else if (!changed)
                {
                    next = Math.Max(0, i - 1);
                }
            }

            start = next;
        }
    }

    /// <summary>The list may be modified while it is being enumerated.</summary>
    public IEnumerator<T> GetEnumerator()
    {
        for (int i = 0; buffer != null && i < size; i++)
            yield return buffer[i];
    }

    IEnumerator IEnumerable.GetEnumerator() => GetEnumerator();

    private int Find(T item) => buffer == null || size <= 0 ? -1 : Array.IndexOf(buffer, item, 0, size);

    [MemberNotNull(nameof(buffer))]
    private void GrowIfFull()
    {
        if (buffer == null || size == buffer.Length)
            Array.Resize(ref buffer, buffer == null ? InitialCapacity : Math.Max(buffer.Length * 2, InitialCapacity));
    }
}
