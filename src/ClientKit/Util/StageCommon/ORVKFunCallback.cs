using Engine.Scene;

namespace Plugins.ORVKStageCommonSDK;

/// <summary>Receives calls from the native side, which addresses the receiver by the name of its scene object.</summary>
public interface ORVKFunCallback
{
    SceneObject? getSceneObject();

    void callVoidFun(ORVKFunMethodInfo methodInfo);
}
