using Engine.Application;
using Plugins.ORVKStageCommonSDK;

namespace Plugins.ORVKWsCommonSDK;

/// <summary>What a native library calls that knows functions, not objects. Called on its thread.</summary>
public static class ORVKWsCommoniOSInterface
{
    public delegate void ORVKNetiOSFunctionPointer(string paramString);

    public static void orvkNetiOSNotifyNotifyWsMessage(string jsonString)
    {
        Show(nameof(orvkNetiOSNotifyNotifyWsMessage), jsonString);
        ORVKWsCommonSDK.Instance.getObserver()?.notifyWsMessage(jsonString);
    }

    public static void orvkNetiOSNotifyLoginResult(string jsonString)
    {
        Show(nameof(orvkNetiOSNotifyLoginResult), jsonString);
        ORVKWsCommonSDK.Instance.getObserver()?.notifyLoginResult(jsonString);
    }

    public static void orvkNetiOSNotifyCloseResult(string jsonString)
    {
        Show(nameof(orvkNetiOSNotifyCloseResult), jsonString);
        ORVKWsCommonSDK.Instance.getObserver()?.notifyCloseResult(jsonString);
    }

    // That library exists on its own platform only; elsewhere there is nothing to start or close.
    public static void initSDK(string appId, string deviceId, int serverId, long roleId, string allianceId, int allianceRank,
        int cityLevel, int lordLevel, string userLanguage, string userExtra)
    {
    }

    public static void closeCommonWs()
    {
    }

    private static void Show(string notification, string jsonString)
    {
        if (ORVKStageCommonSDKLog.DEBUG)
            ORVKStageCommonSDKLog.Log($"{notification}:{Secrets.Mask(jsonString)}");
    }
}
