namespace GAS.Runtime;

/// <summary>Caches one <see cref="GameplayEffect"/> per definition object.</summary>
public static class GameplayEffectCache
{
    private static readonly Dictionary<IGameplayEffectData, GameplayEffect> cache = new(64, ReferenceEqualityComparer.Instance);

    static GameplayEffectCache() => App.Ended += Clear;

    public static int CacheCount => cache.Count;

    /// <summary>Returns the shared effect for a definition, or null for null. Later changes to the definition aren't picked up.</summary>
    [return: NotNullIfNotNull(nameof(data))]
    public static GameplayEffect? GetOrCreate(IGameplayEffectData? data)
    {
        if (data is null)
            return null;
        if (!cache.TryGetValue(data, out GameplayEffect? effect))
            cache[data] = effect = new GameplayEffect(data);
        return effect;
    }

    public static void Clear() => cache.Clear();
}
