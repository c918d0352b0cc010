using Engine.Application;
using Engine.Scene;
using Plugins.ORVKStageCommonSDK;

namespace Plugins.ORVKWsCommonSDK;

/// <summary>Forwards the native websocket's notifications to the registered observer.</summary>
public class ORVKWsNotificationCallback : ORVKFunCallback
{
    public const string TAG = "ORVKWsNotificationCallback";
    public const string GAME_OBJECT_NAME = "[Temp]WsSDKObject";

    private SceneObject? sceneObject;

    public SceneObject getSceneObject()
    {
        if (sceneObject == null)
        {
            sceneObject = new SceneObject(GAME_OBJECT_NAME);
            sceneObject.KeepAcrossScenes();
        }

        return sceneObject;
    }

    public void callVoidFun(ORVKFunMethodInfo? methodInfo)
    {
        if (methodInfo == null)
        {
            ORVKStageCommonSDKLog.Log(TAG + " callVoidFun method and param is null!");
            return;
        }

        if (ORVKStageCommonSDKLog.DEBUG)
            ORVKStageCommonSDKLog.Log($"{TAG} callVoidFun methodName:{methodInfo.name}, methodParam:{Secrets.Mask(methodInfo.args)}");
        if (ORVKWsCommonSDK.Instance.getObserver() is not { } observer)
            return;
        try
        {
            switch (methodInfo.name)
            {
                case "notifyWsMessage":
                    observer.notifyWsMessage(methodInfo.args!);
                    break;
                case "notifyLoginResult":
                    observer.notifyLoginResult(methodInfo.args!);
                    break;
                case "notifyCloseResult":
                    observer.notifyCloseResult(methodInfo.args!);
                    break;
            }
        }
        catch (Exception e)
        {
            ORVKStageCommonSDKLog.Log($"{TAG} callVoidFun err:{e}");
        }
    }
}
