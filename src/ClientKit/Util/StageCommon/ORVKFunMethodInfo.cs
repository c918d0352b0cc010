using Engine.Application;

namespace Plugins.ORVKStageCommonSDK;

/// <summary>A call of the native side.</summary>
[Serializable]
public sealed class ORVKFunMethodInfo
{
    public string? name;
    public string? args;

    /// <summary>The call that a text holds; null when it holds none.</summary>
    public static ORVKFunMethodInfo? fromJson(string? message)
    {
        if (string.IsNullOrEmpty(message))
            return null;
        try
        {
            return Json.Read<ORVKFunMethodInfo>(message);
        }
        catch (Exception e)
        {
            ORVKStageCommonSDKLog.LogError("fromJson err:" + e);
            return null;
        }
    }
}
