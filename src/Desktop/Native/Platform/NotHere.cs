using System.Runtime.CompilerServices;
using Engine.Application;

namespace Desktop.Native;

/// <summary>Reports native features that aren't supported on desktop.</summary>
internal static class NotHere
{
    /// <summary>The message of "not supported" results.</summary>
    public const string Text = "Not supported on this device";

    private static readonly HashSet<string> noted = [];

    static NotHere() => App.Ended += noted.Clear;

    /// <summary>Logs that the calling method has no effect, once per method.</summary>
    public static void Note([CallerMemberName] string method = "")
    {
        if (noted.Add(method))
            Log.Info($"Native call without effect on a desktop: {method}.");
    }
}
