namespace Plugins.ORVKStageMailSDK;

/// <summary>Dictionary access under the dictionary's own lock. A null dictionary is ignored.</summary>
public static class CommonUtil
{
    /// <summary>Leaves <paramref name="value"/> unchanged when the key is missing.</summary>
    public static void GetValueFromDictionary<TKey, TValue>(IDictionary<TKey, TValue>? dictionary, TKey key, ref TValue value)
    {
        if (dictionary == null)
            return;
        lock (dictionary)
        {
            if (dictionary.TryGetValue(key, out TValue? found))
                value = found;
        }
    }

    public static void SetValueFromDictionary<TKey, TValue>(IDictionary<TKey, TValue>? dictionary, TKey key, TValue value)
    {
        if (dictionary == null)
            return;
        lock (dictionary)
            dictionary[key] = value;
    }
}
