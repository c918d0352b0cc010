using Engine.Application;
using Engine.Scene;

namespace Plugins.ORVKPictureSDK;

/// <summary>Receives the native picture upload SDK's engine messages and forwards them to the game's handler.</summary>
public class ORVKStagePlayer : StageBehaviour
{
    public const string TAG = "ORVKStagePlayer";

    private const string ObjectName = "[Temp]ORVKPictureSDKSceneObject";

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
            ORVKPictureSDKLog.Log($"{TAG} callVoidFun methodInfoStr:{Secrets.Mask(methodInfoStr)}");
            if (ORVKMethodInfo.fromJson(methodInfoStr) is not { } methodInfo)
            {
                ORVKPictureSDKLog.Log(TAG + " callVoidFun method and param is null!");
                return;
            }

            ORVKPictureSDKLog.Log($"{TAG} callVoidFun methodName:{methodInfo.methodName}, methodParam:{Secrets.Mask(methodInfo.methodParam)}");
            ORVKPictureSDKAPI.Instance.sdkCallGameAPI(methodInfo.methodName!, methodInfo.methodParam!);
        }
        catch (Exception e)
        {
            ORVKPictureSDKLog.Error($"{TAG} callVoidFun err:{e}");
        }
    }

    /// <summary>The JSON payload of a message from the native SDK.</summary>
    [Serializable]
    public class ORVKMethodInfo
    {
        public string? methodName;
        public string? methodParam;

        public static ORVKMethodInfo? fromJson(string? message)
        {
            try
            {
                return string.IsNullOrEmpty(message) ? null : Json.ReadReceived<ORVKMethodInfo>(message);
            }
            catch (Exception e)
            {
                ORVKPictureSDKLog.Error($"fromJson err:{e}");
                return null;
            }
        }
    }
}
