using Engine.Scene;

namespace Plugins.ORVKStageCommonSDK;

/// <summary>The component that the native side's messages reach.</summary>
public sealed class ORVKFunCallbackHandler : StageBehaviour
{
    [NotStored] public Action<string>? _funHandler;

    /// <summary>The native side knows this method by its name.</summary>
    public void callVoidFun(string method) => _funHandler?.Invoke(method);
}
