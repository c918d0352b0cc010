using Engine.Application;
using Engine.Native;
using Plugins.ORVKStageCommonSDK;

namespace Plugins.ORVKWsCommonSDK;

/// <summary>Controls a websocket that the native side runs, as an alternative to the session's managed one.</summary>
public class ORVKWsCommonSDK
{
    public static string TAG = "ORVKWsCommonSDK";
    public static string CLASS_NAME = "com.quon.wscommon.CommonWsManager";

    private static ORVKWsCommonSDK? instance;

    private readonly ORVKFunCallbackManager manager = new();
    private ORVKWsNotificationObserver? observer;

    static ORVKWsCommonSDK() => App.Ended += static () => instance = null;

    public static ORVKWsCommonSDK Instance => instance ??= new ORVKWsCommonSDK();

    public void initWsCommonSDK(string appId, string deviceId, int serverId, long roleId, string allianceId, int allianceRank,
        int cityLevel, int lordLevel, string userLanguage, string userExtra, ORVKWsNotificationObserver gameApi)
    {
        ORVKStageCommonSDKLog.Log($"{TAG} initWsCommonSDK appId:{appId} deviceId:{deviceId} serverId:{serverId} roleId:{roleId} allianceId:{allianceId}"
            + $" allianceRank:{allianceRank} cityLevel:{cityLevel} lordLevel:{lordLevel} userLanguage:{userLanguage} userExtra:{Secrets.Mask(userExtra)}");
        string receiver = registerObserver(gameApi);
        NativeSide.Class(CLASS_NAME).Call("initCommonWs", NativeSide.Activity, appId, deviceId, serverId, roleId, allianceId, allianceRank,
            cityLevel, lordLevel, userLanguage, userExtra, receiver);
    }

    public void closeCommonWs()
    {
        ORVKStageCommonSDKLog.Log(TAG + " closeCommonWs");
        NativeSide.Class(CLASS_NAME).Call("closeCommonWs");
    }

    public string GetVersion() => ORVKConstant.VERSION;

    public string GetShaCode() => ORVKConstant.SHA_CODE;

    internal ORVKWsNotificationObserver? getObserver() => observer;

    private string registerObserver(ORVKWsNotificationObserver observer)
    {
        this.observer = observer;
        var callback = new ORVKWsNotificationCallback();
        manager.register(callback);
        return callback.getSceneObject().Name;
    }
}
