using Engine.Application;
using Engine.Scene;
using varn;

namespace QUON.Resource;

/// <summary>Loads panel templates and instantiates each once, as an inactive object that the caller owns.</summary>
public class UIResourceManager : StageBehaviourSingle<UIResourceManager>
{
    /// <summary>The name of the fallback icon.</summary>
    public static string s_default_icon = DefaultIcon;

    private const string DefaultIcon = "default_icon";

    private readonly Dictionary<string, AssetRequest> mPanelLoaderList = [];
    // The callers whose panel is still loading.
    private readonly Dictionary<AssetRequest, (string Name, Action<string, SceneObject?>? CallBack)> waiting = [];

    static UIResourceManager() => App.Ended += static () => s_default_icon = DefaultIcon;

    /// <summary>
    /// Loads a panel and passes its instance to the callback, or null on failure. For a panel that is loading or loaded, the callback is never invoked.
    /// </summary>
    public void LoadPanel(string? panelName, Action<string, SceneObject?>? callBack)
    {
        if (string.IsNullOrEmpty(panelName) || mPanelLoaderList.ContainsKey(panelName))
            return;
        AssetRequest? request = AssetsManager.LoadAssetAsync(panelName, ResourceType.PanelTemplate, OnUIPanelLoaded);
        if (request == null)
        {
            ActionPanelCallBack(panelName, null, callBack);
            return;
        }

        mPanelLoaderList.Add(panelName, request);
        waiting[request] = (panelName, callBack);
    }

    /// <summary>Releases a panel's template. The caller destroys the instance.</summary>
    public void DestroyPanel(string? panelName)
    {
        if (!string.IsNullOrEmpty(panelName) && mPanelLoaderList.Remove(panelName, out AssetRequest? request))
            request.Release();
    }

    public override void Clear()
    {
        base.Clear();
        AssetRequest[] requests = [.. mPanelLoaderList.Values];
        (string Name, Action<string, SceneObject?>? CallBack)[] unanswered = [.. waiting.Values];
        mPanelLoaderList.Clear();
        waiting.Clear();
        foreach (AssetRequest request in requests)
            request.assetSystemImpl.ForceUnload(request);
        foreach ((string name, Action<string, SceneObject?>? callBack) in unanswered)
            ActionPanelCallBack(name, null, callBack);
    }

    private void OnUIPanelLoaded(AssetRequest res)
    {
        if (!waiting.Remove(res, out var caller))
            return;
        (string panelName, Action<string, SceneObject?>? callBack) = caller;
        SceneObject? panel = null;
        if (!res.isError && res.GetAsset<SceneObject>().OrNull() is { } template)
        {
            template.Active = false;
            panel = Clone(template);
            panel.Name = panelName;
        }

        ActionPanelCallBack(panelName, panel, callBack);
    }

    private static void ActionPanelCallBack(string panelName, SceneObject? gObj, Action<string, SceneObject?>? callBack)
    {
        try
        {
            callBack?.Invoke(panelName, gObj);
        }
        catch (Exception e)
        {
            Log.Error($"panelName:{panelName}\n{e}");
        }
    }
}
