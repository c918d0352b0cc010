using System.Runtime.CompilerServices;
using Engine.Application;

namespace Desktop.Native;

/// <summary>Reports native features that aren't supported on desktop.</summary>
internal static class Unsupported
{
    /// <summary>The message of "not supported" results.</summary>
    public const string Message = "Not supported on this device";

    private static readonly HashSet<string> logged = [];

    static Unsupported() => App.Ended += logged.Clear;

    /// <summary>Logs that the calling method has no effect, once per method.</summary>
    public static void LogOnce([CallerMemberName] string method = "")
    {
        if (logged.Add(method))
            Log.Info($"The native call {method} has no effect on desktop.");
    }
}
