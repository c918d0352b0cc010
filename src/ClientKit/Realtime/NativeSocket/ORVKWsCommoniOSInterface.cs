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
        Notify(jsonString, static (observer, json) => observer.notifyWsMessage(json));
    }

    public static void orvkNetiOSNotifyLoginResult(string jsonString)
    {
        LogNotification(nameof(orvkNetiOSNotifyLoginResult), jsonString);
        Notify(jsonString, static (observer, json) => observer.notifyLoginResult(json));
    }

    public static void orvkNetiOSNotifyCloseResult(string jsonString)
    {
        LogNotification(nameof(orvkNetiOSNotifyCloseResult), jsonString);
        Notify(jsonString, static (observer, json) => observer.notifyCloseResult(json));
    }

    // The native library doesn't exist on desktop, so initSDK and closeCommonWs do nothing.
    public static void initSDK(string appId, string deviceId, int serverId, long roleId, string allianceId, int allianceRank,
        int cityLevel, int lordLevel, string userLanguage, string userExtra)
    {
    }

    public static void closeCommonWs()
    {
    }

    // An exception must not reach the native caller.
    private static void Notify(string jsonString, Action<ORVKWsNotificationObserver, string> notify)
    {
        if (ORVKWsCommonSDK.Instance.getObserver() is { } observer)
            Callbacks.Run(static call => call.notify(call.observer, call.jsonString), (notify, observer, jsonString));
    }

    private static void LogNotification(string notification, string jsonString)
    {
        if (ORVKStageCommonSDKLog.DEBUG)
            ORVKStageCommonSDKLog.Log($"{notification}:{Secrets.Mask(jsonString)}");
    }
}
