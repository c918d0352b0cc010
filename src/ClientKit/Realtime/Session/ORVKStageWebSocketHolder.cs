using Engine.Scene;

namespace Plugins.ORVKStageWebSocketSDK;

/// <summary>Calls <see cref="SessionManager.Update"/> every frame.</summary>
public class ORVKStageWebSocketHolder : StageBehaviour
{
    private static ORVKStageWebSocketHolder? holder;

    public static void CreateHolder()
    {
        if (ORVKStageWebSocketHolder.holder != null)
            return;
        var holder = new SceneObject("ORVKStageWebSocketHolder");
        ORVKStageWebSocketHolder.holder = holder.Add<ORVKStageWebSocketHolder>();
        holder.KeepAcrossScenes();
    }

    protected override void OnFrame() => SessionManager.Instance.Update();

    protected override void OnDestroyed()
    {
        holder = null;
        SessionManager.Instance.Destroy();
        ORVKWebsocketSDKLog.Close();
    }
}
