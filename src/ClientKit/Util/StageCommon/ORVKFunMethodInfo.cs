using Engine.Application;

namespace Plugins.ORVKStageCommonSDK;

/// <summary>The method name and arguments of a call from the native side.</summary>
[Serializable]
public sealed class ORVKFunMethodInfo
{
    public string? name;
    public string? args;

    /// <summary>Parses a call; null if the message is empty or invalid JSON.</summary>
    public static ORVKFunMethodInfo? fromJson(string? message)
    {
        if (string.IsNullOrEmpty(message))
            return null;
        try
        {
            return Json.ReadReceived<ORVKFunMethodInfo>(message);
        }
        catch (Exception e)
        {
            ORVKStageCommonSDKLog.LogError("fromJson err:" + e);
            return null;
        }
    }
}
