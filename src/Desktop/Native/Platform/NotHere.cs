using System.Runtime.CompilerServices;
using Engine.Application;

namespace Desktop.Native;

/// <summary>What phones have and desktops don't.</summary>
internal static class NotHere
{
    /// <summary>The message of answers that say so.</summary>
    public const string Text = "Not supported on this device";

    private static readonly HashSet<string> noted = [];

    static NotHere() => App.Ended += noted.Clear;

    /// <summary>Says in the log that the calling method does nothing, once for each.</summary>
    public static void Note([CallerMemberName] string method = "")
    {
        if (noted.Add(method))
            Log.Info($"Native call without effect on a desktop: {method}.");
    }
}
