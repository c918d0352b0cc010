using Engine.Application;
using Engine.Scene;

namespace Plugins.ORVKChatSDKV2;

/// <summary>Receives the native chat SDK's engine messages and forwards them to the game's handler.</summary>
public class ORVKStagePlayer : StageBehaviour
{
    public const string TAG = "ORVKStagePlayer";

    private const string ObjectName = "[Temp]ORVKChatSDKSceneObject";

    private static SceneObject? sSceneObject;

    static ORVKStagePlayer() => App.Ended += static () => sSceneObject = null;

    /// <summary>Creates the scene object that receives the messages, unless it already exists.</summary>
    public static void setGameAPI()
    {
        if (sSceneObject != null)
            return;
        sSceneObject = new SceneObject(ObjectName);
        sSceneObject.Add<ORVKStagePlayer>();
        sSceneObject.KeepAcrossScenes();
    }

    public void callVoidFun(string methodInfoStr)
    {
        try
        {
            ORVKSDKLog.Log($"{TAG} callVoidFun methodInfoStr:{Secrets.Mask(methodInfoStr)}");
            if (ORVKMethodInfo.fromJson(methodInfoStr) is not { } methodInfo)
            {
                ORVKSDKLog.Log(TAG + " callVoidFun method and param is null!");
                return;
            }

            ORVKSDKLog.Log($"{TAG} callVoidFun methodName:{methodInfo.methodName}, methodParam:{Secrets.Mask(methodInfo.methodParam)}");
            ORVKChatSDKV2API.Instance.sdkCallGameAPI(methodInfo.methodName!, methodInfo.methodParam!);
        }
        catch (Exception e)
        {
            ORVKSDKLog.LogError($"{TAG} callVoidFun err:{e}");
        }
    }

    /// <summary>The JSON payload of a message from the native SDK.</summary>
    [Serializable]
    public class ORVKMethodInfo
    {
        public string? methodName;
        public string? methodParam;

        public static ORVKMethodInfo? fromJson(string? message) => JsonHelper.fromJson<ORVKMethodInfo>(message);
    }
}
