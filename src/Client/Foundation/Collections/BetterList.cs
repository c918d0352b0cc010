using System.Collections;

/// <summary>A list whose storage is open to its users, who may walk it without a call per element.</summary>
public class BetterList<T> : IList<T>
{
    private const int FirstCapacity = 32;

    /// <summary>The storage. Behind <see cref="size"/> it may hold old elements.</summary>
    public T[]? buffer;
    public int size;

    /// <summary>Above 0: left belongs behind right.</summary>
    public delegate int CompareFunc(T left, T right);

    public int Count => size;

    bool ICollection<T>.IsReadOnly => false;

    /// <summary>A place of the storage, whatever the count says.</summary>
    public T this[int i]
    {
        get => buffer![i];
        set => buffer![i] = value;
    }

    public void Add(T item)
    {
        MakeRoom();
        buffer[size++] = item;
    }

    /// <summary>Adds at the end when the index is none of the list.</summary>
    public void Insert(int index, T item)
    {
        if (index < 0 || index >= size)
        {
            Add(item);
            return;
        }

        MakeRoom();
        Array.Copy(buffer, index, buffer, index + 1, size - index);
        buffer[index] = item;
        size++;
    }

    /// <summary>Never finds null.</summary>
    public bool Contains(T item) => IndexOf(item) >= 0;

    /// <summary>Never finds null.</summary>
    public int IndexOf(T item) => item == null ? -1 : Find(item);

    /// <summary>Removes the first equal element, null too.</summary>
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

    /// <summary>Keeps the storage and what it holds.</summary>
    public void Clear() => size = 0;

    /// <summary>Drops the storage.</summary>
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

    /// <summary>The storage itself, cut to its elements; the list goes on using it. Null without elements.</summary>
    public T[]? ToArray()
    {
        if (size <= 0)
            buffer = null;
        else if (size < buffer!.Length)
            Array.Resize(ref buffer, size);
        return buffer;
    }

    public void CopyTo(T[] array, int arrayIndex) => Array.Copy(buffer!, 0, array, arrayIndex, size);

    /// <summary>Sorts by exchanging neighbours: equal elements keep their order, a sorted list takes one pass.</summary>
    public void Sort(CompareFunc comparer)
    {
        int start = 0;
        bool changed = true;
        while (changed && start < size - 1)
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

    /// <summary>Walks the list as it is at each step: it may change meanwhile.</summary>
    public IEnumerator<T> GetEnumerator()
    {
        for (int i = 0; buffer != null && i < size; i++)
            yield return buffer[i];
    }

    IEnumerator IEnumerable.GetEnumerator() => GetEnumerator();

    private int Find(T item) => buffer == null || size <= 0 ? -1 : Array.IndexOf(buffer, item, 0, size);

    [MemberNotNull(nameof(buffer))]
    private void MakeRoom()
    {
        if (buffer == null || size == buffer.Length)
            Array.Resize(ref buffer, buffer == null ? FirstCapacity : Math.Max(buffer.Length * 2, FirstCapacity));
    }
}
