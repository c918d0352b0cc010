using System.Runtime.CompilerServices;

namespace GAS.Runtime;

/// <summary>Caches one <see cref="GameplayEffect"/> per definition object.</summary>
public static class GameplayEffectCache
{
    // Weak, because a game may make definitions in code for each character.
    private static readonly ConditionalWeakTable<IGameplayEffectData, GameplayEffect> cache = [];

    static GameplayEffectCache() => App.Ended += Clear;

    public static int CacheCount => cache.Count();

    /// <summary>Returns the shared effect for a definition, or null for null. Later changes to the definition aren't picked up.</summary>
    [return: NotNullIfNotNull(nameof(data))]
    public static GameplayEffect? GetOrCreate(IGameplayEffectData? data) =>
        data is null ? null : cache.GetOrAdd(data, static data => new GameplayEffect(data));

    public static void Clear() => cache.Clear();
}
