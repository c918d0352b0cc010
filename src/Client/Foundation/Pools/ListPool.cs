using Engine.Application;

namespace QUON.Util;

/// <summary>A thread-safe pool of lists. Releasing a list twice is not detected, and it is then rented twice.</summary>
public static class ListPool<T>
{
    private const int MaxCapacitySearchLength = 8;
    private const int LargeThreshold = 5000;
    private const int MaxLargePoolSize = 8;

    private static readonly List<List<T>> pool = [];
    private static readonly List<List<T>> largePool = [];

    static ListPool() => App.Ended += static () =>
    {
        lock (pool)
        {
            pool.Clear();
            largePool.Clear();
        }
    };

    /// <summary>Rents an empty list. Return it with <see cref="Release(List{T})"/>.</summary>
    public static List<T> Claim()
    {
        lock (pool)
            return pool.Count > 0 ? RemoveUnordered(pool, pool.Count - 1) : [];
    }

    /// <summary>Rents the best fit for a capacity among the most recently released lists. Its capacity may be smaller.</summary>
    public static List<T> Claim(int capacity)
    {
        lock (pool)
        {
            int large = capacity > LargeThreshold ? FindBestFit(largePool, capacity) : -1;
            if (large >= 0)
                return RemoveUnordered(largePool, large);
            int found = FindBestFit(pool, capacity);
            return found >= 0 ? RemoveUnordered(pool, found) : new List<T>(capacity);
        }
    }

    /// <summary>Preallocates <paramref name="count"/> lists of capacity <paramref name="size"/>.</summary>
    public static void Warmup(int count, int size)
    {
        lock (pool)
        {
            var lists = new List<T>[count];
            for (int i = 0; i < count; i++)
                lists[i] = Claim(size);
            foreach (List<T> list in lists)
                Release(list);
        }
    }

    public static void Release(ref List<T>? list)
    {
        Release(list!);
        list = null;
    }

    public static void Release(List<T> list)
    {
        list.Clear();
        lock (pool)
        {
            if (list.Capacity <= LargeThreshold)
            {
                pool.Add(list);
                return;
            }

            largePool.Add(list);
            if (largePool.Count > MaxLargePoolSize)
                largePool.RemoveAt(0);
        }
    }

    /// <summary>Drops the pooled lists, except large ones.</summary>
    public static void Clear()
    {
        lock (pool)
            pool.Clear();
    }

    /// <summary>The number of pooled lists, not counting large ones.</summary>
    public static int GetSize() => pool.Count;

    private static int FindBestFit(List<List<T>> lists, int capacity)
    {
        int best = -1;
        int last = Math.Max(lists.Count - MaxCapacitySearchLength, 0);
        for (int i = lists.Count - 1; i >= last; i--)
        {
            int available = lists[i].Capacity;
            if (available >= 16L * capacity || (best >= 0 && available <= lists[best].Capacity))
                continue;
            best = i;
            if (available >= capacity)
                break;
        }

        return best;
    }

    private static List<T> RemoveUnordered(List<List<T>> lists, int index)
    {
        List<T> taken = lists[index];
        lists[index] = lists[^1];
        lists.RemoveAt(lists.Count - 1);
        return taken;
    }
}
