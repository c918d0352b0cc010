using Engine.Scene;

namespace Plugins.ORVKStageCommonSDK;

/// <summary>Receives calls of the native side, which addresses it by the name of its scene object.</summary>
public interface ORVKFunCallback
{
    SceneObject? getSceneObject();

    void callVoidFun(ORVKFunMethodInfo methodInfo);
}
