using Engine.Application;
using Plugins.ORVKStageCommonSDK;

namespace Plugins.ORVKWsCommonSDK;

/// <summary>Static callbacks for a native library that can only call function pointers. They notify the observer on the library's thread.</summary>
public static class ORVKWsCommoniOSInterface
{
    public delegate void ORVKNetiOSFunctionPointer(string paramString);

    public static void orvkNetiOSNotifyNotifyWsMessage(string jsonString)
    {
        LogNotification(nameof(orvkNetiOSNotifyNotifyWsMessage), jsonString);
        ORVKWsCommonSDK.Instance.getObserver()?.notifyWsMessage(jsonString);
    }

    public static void orvkNetiOSNotifyLoginResult(string jsonString)
    {
        LogNotification(nameof(orvkNetiOSNotifyLoginResult), jsonString);
        ORVKWsCommonSDK.Instance.getObserver()?.notifyLoginResult(jsonString);
    }

    public static void orvkNetiOSNotifyCloseResult(string jsonString)
    {
        LogNotification(nameof(orvkNetiOSNotifyCloseResult), jsonString);
        ORVKWsCommonSDK.Instance.getObserver()?.notifyCloseResult(jsonString);
    }

    // The native library doesn't exist on desktop, so initSDK and closeCommonWs do nothing.
    public static void initSDK(string appId, string deviceId, int serverId, long roleId, string allianceId, int allianceRank,
        int cityLevel, int lordLevel, string userLanguage, string userExtra)
    {
    }

    public static void closeCommonWs()
    {
    }

    private static void LogNotification(string notification, string jsonString)
    {
        if (ORVKStageCommonSDKLog.DEBUG)
            ORVKStageCommonSDKLog.Log($"{notification}:{Secrets.Mask(jsonString)}");
    }
}
