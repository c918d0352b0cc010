using Engine.Application;
using EngineLog = Engine.Application.Log;

namespace Plugins.ORVKStageCommonSDK;

/// <summary>A log that is silent until it is switched on.</summary>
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
