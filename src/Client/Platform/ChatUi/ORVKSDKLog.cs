using Engine.Application;

namespace Plugins.ORVKChatSDKV2;

/// <summary>The chat SDK's log. Silent unless <see cref="DEBUG"/> is set.</summary>
public static class ORVKSDKLog
{
    public static bool DEBUG;

    static ORVKSDKLog() => App.Ended += static () => DEBUG = false;

    public static void Log(string message)
    {
        if (DEBUG)
            Engine.Application.Log.Info(message);
    }

    public static void LogError(string message)
    {
        if (DEBUG)
            Engine.Application.Log.Error(message);
    }
}
