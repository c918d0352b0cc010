namespace GAS.General;

/// <summary>
/// Caches the concrete subclasses of <typeparamref name="TBase"/>, separately for each <typeparamref name="TUser"/>. Assemblies loaded
/// after the first lookup aren't searched.
/// </summary>
internal static class SubclassCache<TUser, TBase>
{
    private static Type[]? all;

    static SubclassCache() => App.Ended += static () => all = null;

    public static Type[] All => all ??= TypeUtil.GetAllSonTypesOf(typeof(TBase));
}
