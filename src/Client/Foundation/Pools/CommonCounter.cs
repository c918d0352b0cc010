using Engine.Application;
using Engine.Scene;

namespace QUON.Common;

/// <summary>Lists of values by key. With <c>cacheKey</c> it tracks key order, which the Destroy methods require.</summary>
public class CommonCounter<TType, TValue>(bool cacheKey = false) where TType : notnull where TValue : class
{
    private const string NoKeyList = "mKeyList can't be null !!!!!";
    private const int MaxEmptiedLists = 256;

    private readonly Dictionary<TType, List<TValue>> lists = [];
    // Reused, so that a key that is repeatedly emptied and refilled, as in a pool, doesn't allocate.
    private readonly Dictionary<TType, List<TValue>> emptiedLists = [];
    private readonly List<TType>? keys = cacheKey ? new(10) : null;

    /// <summary>The limit per key at which <see cref="AddValue"/> with <c>autoDestory</c> destroys an engine object instead of adding it.</summary>
    public int maxCount { private get; set; } = int.MaxValue;

    /// <summary>Adds a value and returns the key's new count.</summary>
    public int AddValue(TType type, TValue? value, bool autoDestory = false, bool autoDelRepeat = true)
    {
        if (value == null)
            return 0;
        List<TValue> values = GetList(type, autoAdd: true)!;
        if (autoDelRepeat && values.Contains(value))
            return values.Count;
        if (autoDestory && values.Count >= maxCount && value is EngineObject surplus)
        {
            EngineObject.DestroyNow(surplus);
            return values.Count;
        }

        values.Add(value);
        return values.Count;
    }

    /// <summary>The key's internal list, not a copy; null for an unknown key unless <paramref name="autoAdd"/> is set.</summary>
    public List<TValue>? GetList(TType type, bool autoAdd = false)
    {
        if (!lists.TryGetValue(type, out List<TValue>? values) && autoAdd)
        {
            lists.Add(type, values = emptiedLists.Remove(type, out List<TValue>? emptied) ? emptied : new(32));
            keys?.Add(type);
        }

        return values;
    }

    public List<TType> GetAllTypes() => [.. lists.Keys];

    public int GetTotalCount()
    {
        int count = 0;
        foreach (List<TValue> values in lists.Values)
            count += values.Count;
        return count;
    }

    public int GetTypeCount(TType type) => lists.TryGetValue(type, out List<TValue>? values) ? values.Count : 0;

    public int GetTypeCount(TType[]? types)
    {
        int count = 0;
        foreach (TType type in types ?? [])
            count += GetTypeCount(type);
        return count;
    }

    /// <summary>Removes and returns the key's newest value; null when it has none.</summary>
    public TValue? PopupValue(TType type)
    {
        if (!lists.TryGetValue(type, out List<TValue>? values) || values.Count == 0)
            return null;
        TValue value = values[^1];
        values.RemoveAt(values.Count - 1);
        if (values.Count == 0)
            RemoveType(type);
        return value;
    }

    public void RemoveType(TType type)
    {
        if (!lists.Remove(type, out List<TValue>? values))
            return;
        keys?.Remove(type);
        if (values.Count > 0)
            return;
        if (emptiedLists.Count == MaxEmptiedLists)
            emptiedLists.Clear();
        emptiedLists[type] = values;
    }

    /// <summary>Removes a value and returns the key's remaining count.</summary>
    public int RemoveValue(TType type, TValue? value)
    {
        if (value == null || !lists.TryGetValue(type, out List<TValue>? values))
            return 0;
        values.Remove(value);
        if (values.Count == 0)
            RemoveType(type);
        return values.Count;
    }

    /// <summary>Destroys up to <paramref name="count"/> values (at least one): newest key first, oldest value first within a key.</summary>
    public void DestroyValue(int count, Action<TValue> destroyFunc)
    {
        if (lists.Count == 0)
            return;
        if (keys == null)
        {
            Log.Error(NoKeyList);
            return;
        }

        for (int i = keys.Count - 1; i >= 0; i--)
        {
            // The callback may have removed keys.
            if (i >= keys.Count)
                continue;
            TType type = keys[i];
            List<TValue>? values = GetList(type);
            if (values == null || values.Count == 0)
            {
                RemoveType(type);
                continue;
            }

            while (values.Count > 0)
            {
                DestroyFirst(values, destroyFunc);
                if (--count < 1)
                    return;
            }
        }
    }

    /// <summary>Destroys all values of a key and removes the key.</summary>
    public void DestroyKey(TType type, Action<TValue> destroyFunc)
    {
        if (keys == null)
        {
            Log.Error(NoKeyList);
            return;
        }

        if (!lists.TryGetValue(type, out List<TValue>? values))
            return;
        while (values.Count > 0)
            DestroyFirst(values, destroyFunc);
        RemoveType(type);
    }

    private static void DestroyFirst(List<TValue> values, Action<TValue> destroyFunc)
    {
        TValue value = values[0];
        destroyFunc(value);
        // Remove by value, not by index: the callback may have removed it already.
        values.Remove(value);
    }
}
