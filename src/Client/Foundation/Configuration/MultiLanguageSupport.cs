using Engine.Application;

namespace QUON.Common.Config;

/// <summary>The way to localised texts, for keys that begin with "#". The game installs it.</summary>
public static class MultiLanguageSupport
{
    public static GetStringDelegate? sGetString;
    private static bool sLockDelegate;

    static MultiLanguageSupport() => App.Ended += static () => (sGetString, sLockDelegate) = (null, false);

    public delegate string GetStringDelegate(string key, out bool cache);

    /// <summary>Installs the way to the texts, on request for good. False when one was installed for good before.</summary>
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
