using Engine.Application;
using Engine.Scene;

namespace Plugins.ORVKStageCommonSDK;

/// <summary>Connects a receiver to the native side through a handler component on the receiver's scene object.</summary>
public sealed class ORVKFunCallbackEntry(ORVKFunCallback callback)
{
    public const string TAG = "ORVKFunCallbackEntry";

    private ORVKFunCallbackHandler? handler;

    public void require()
    {
        ORVKStageCommonSDKLog.Log(TAG + " require");
        handler = callback.getSceneObject()!.Add<ORVKFunCallbackHandler>();
        handler._funHandler = callVoidFun;
    }

    /// <summary>Destroys the receiver's scene object.</summary>
    public void release()
    {
        ORVKStageCommonSDKLog.Log(TAG + " release");
        if (handler == null)
            return;
        handler._funHandler = null;
        EngineObject.Destroy(handler.SceneObject);
        handler = null;
    }

    public void callVoidFun(string? methodJson)
    {
        try
        {
            if (ORVKStageCommonSDKLog.DEBUG)
                ORVKStageCommonSDKLog.Log(TAG + " callVoidFun methodJson:" + Secrets.Mask(methodJson));
            if (ORVKFunMethodInfo.fromJson(methodJson) is { } method)
                callback.callVoidFun(method);
            else
                ORVKStageCommonSDKLog.Log(TAG + " callVoidFun method or param is null!");
        }
        catch (Exception e)
        {
            ORVKStageCommonSDKLog.Log(TAG + " callVoidFun err:" + e);
        }
    }
}
