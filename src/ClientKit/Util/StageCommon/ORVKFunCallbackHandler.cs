using Engine.Scene;

namespace Plugins.ORVKStageCommonSDK;

/// <summary>The component that receives engine messages from the native side.</summary>
public sealed class ORVKFunCallbackHandler : StageBehaviour
{
    [NotStored] public Action<string>? _funHandler;

    /// <summary>Invoked by name from the native side, so don't rename it.</summary>
    public void callVoidFun(string method) => _funHandler?.Invoke(method);
}
