namespace GAS.General;

/// <summary>The classes that a user may make for a base class. Each user looks once: code loaded later stays unseen until the next start.</summary>
internal static class SonTypes<TUser, TBase>
{
    private static Type[]? all;

    static SonTypes() => App.Ended += static () => all = null;

    public static Type[] All => all ??= TypeUtil.GetAllSonTypesOf(typeof(TBase));
}
