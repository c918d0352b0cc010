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

    static UIResourceManager() => App.Ended += static () => s_default_icon = DefaultIcon;

    /// <summary>
    /// Loads a panel and passes its instance to the callback, or null on failure. For a panel that is loading or loaded, the callback is never invoked.
    /// </summary>
    public void LoadPanel(string? panelName, Action<string, SceneObject?>? callBack)
    {
        if (string.IsNullOrEmpty(panelName) || mPanelLoaderList.ContainsKey(panelName))
            return;
        AssetRequest? request = AssetsManager.LoadAssetAsync(panelName, ResourceType.PanelTemplate, res => OnUIPanelLoaded(res, callBack, panelName));
        if (request != null)
            mPanelLoaderList.Add(panelName, request);
        else
            ActionPanelCallBack(panelName, null, callBack);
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
        foreach (AssetRequest request in mPanelLoaderList.Values)
            request.assetSystemImpl.ForceUnload(request);
        mPanelLoaderList.Clear();
    }

    private static void OnUIPanelLoaded(AssetRequest res, Action<string, SceneObject?>? callBack, string panelName)
    {
        SceneObject? panel = null;
        if (!res.isError && res.GetAsset<SceneObject>() is { } template && template != null)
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
