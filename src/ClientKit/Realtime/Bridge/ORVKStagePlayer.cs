using Engine.Application;
using Engine.Scene;
using Plugins.ORVKStageWebSocketSDK;

namespace Plugins.ORVKWebSessionSDK;

/// <summary>Receives engine messages from the native side and forwards them to <see cref="ORVKWebSessionAPI"/>.</summary>
public class ORVKStagePlayer : StageBehaviour
{
    public const string GAME_OBJECT_NAME = "[Temp]ORVKWebsocketSDKSceneObject";
    public static string TAG = "ORVKSocketStagePlayer";

    private static SceneObject? sSceneObject;

    static ORVKStagePlayer() => App.Ended += static () => sSceneObject = null;

    public static void setGameAPI()
    {
        if (sSceneObject != null)
            return;
        sSceneObject = new SceneObject(GAME_OBJECT_NAME);
        sSceneObject.Add<ORVKStagePlayer>();
        sSceneObject.KeepAcrossScenes();
    }

    public void callVoidFun(string methodInfoStr)
    {
        try
        {
            ORVKWebsocketSDKLog.Log($"{TAG} callWebsocketVoidFun methodInfoStr:{Secrets.Mask(methodInfoStr)}");
            if (ORVKMethodInfo.fromJson(methodInfoStr) is { } methodInfo)
                callVoidFun(methodInfo);
            else
                ORVKWebsocketSDKLog.Log(TAG + " callWebsocketVoidFun method and param is null!");
        }
        catch (Exception e)
        {
            ORVKWebsocketSDKLog.Error($"{TAG} callWebsocketVoidFun err:{e}");
        }
    }

    public void callVoidFun(ORVKMethodInfo methodInfo)
    {
        ORVKWebsocketSDKLog.Log($"{TAG} callWebsocketVoidFun methodName:{methodInfo.methodName}, methodParam:{Secrets.Mask(methodInfo.methodParam)}");
        ORVKWebSessionAPI.Instance.sdkCallGameAPI(methodInfo.methodName!, methodInfo.methodParam!);
    }

    /// <summary>The JSON form of a method call from the native side.</summary>
    [Serializable]
    public class ORVKMethodInfo
    {
        public string? methodName;
        public string? methodParam;

        public static ORVKMethodInfo? fromJson(string? message)
        {
            if (string.IsNullOrEmpty(message))
                return null;
            try
            {
                return Json.ReadReceived<ORVKMethodInfo>(message);
            }
            catch (Exception e)
            {
                ORVKWebsocketSDKLog.Error($"fromJson err:{e}");
                return null;
            }
        }
    }
}
