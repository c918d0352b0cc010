using Engine.Application;
using EngineLog = Engine.Application.Log;

namespace Plugins.ORVKStageCommonSDK;

/// <summary>A debug log that writes nothing, not even errors, unless <see cref="DEBUG"/> is set.</summary>
public static class ORVKStageCommonSDKLog
{
    public static bool DEBUG;

    static ORVKStageCommonSDKLog() => App.Ended += static () => DEBUG = false;

    public static void HandleDebugLogShow(bool bShow) => DEBUG = bShow;

    public static void Log(string? message)
    {
        if (DEBUG)
            EngineLog.Info(message ?? "");
    }

    public static void LogError(string? message)
    {
        if (DEBUG)
            EngineLog.Error(message ?? "");
    }
}
