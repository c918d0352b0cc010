using Engine.Scene;

namespace Plugins.ORVKStageWebSocketSDK;

/// <summary>Gives the session its frames.</summary>
public class ORVKStageWebSocketHolder : StageBehaviour
{
    private static ORVKStageWebSocketHolder? _holder;

    public static void CreateHolder()
    {
        if (_holder != null)
            return;
        var holder = new SceneObject("ORVKStageWebSocketHolder");
        _holder = holder.Add<ORVKStageWebSocketHolder>();
        holder.KeepAcrossScenes();
    }

    protected override void OnFrame() => SessionManager.Instance.Update();

    protected override void OnDestroyed()
    {
        _holder = null;
        SessionManager.Instance.Destroy();
        ORVKWebsocketSDKLog.Close();
    }
}
