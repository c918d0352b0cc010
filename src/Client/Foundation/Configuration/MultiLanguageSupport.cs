using Engine.Application;

namespace QUON.Common.Config;

/// <summary>The hook through which the game localises strings that begin with "#".</summary>
public static class MultiLanguageSupport
{
    public static GetStringDelegate? sGetString;
    private static bool sLockDelegate;

    static MultiLanguageSupport() => App.Ended += static () => (sGetString, sLockDelegate) = (null, false);

    public delegate string GetStringDelegate(string key, out bool cache);

    /// <summary>Sets the lookup; <paramref name="noLongerChanged"/> locks it. Returns false when it is already locked.</summary>
    public static bool SetGetString(GetStringDelegate? func, bool noLongerChanged)
    {
        if (sLockDelegate)
            return false;
        sGetString = func;
        sLockDelegate = noLongerChanged;
        return true;
    }

    internal static string GetString(string key, out bool cache)
    {
        cache = false;
        return !string.IsNullOrEmpty(key) && key[0] == '#' && sGetString != null ? sGetString(key, out cache) : key;
    }
}
