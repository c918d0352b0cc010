namespace varn;

/// <summary>Loads the bundles of a scene. The caller opens the scene itself.</summary>
public class SceneAssetRequest : AssetRequest
{
    private protected readonly BundleSet bundles = new();

    public BundleRequest? bundle => bundles.Main;

    public List<BundleRequest> children => bundles.Children;

    public override float progress => loadState == LoadState.Init ? 0 : isDone ? 1 : bundles.Progress;

    internal override bool IsDownloading => bundles.IsDownloading;

    public override void Load()
    {
        bundles.Load(this, isAsync: false);
        if (bundles.IsLoading)
            loadState = LoadState.Loading;
        else
            End();
    }

    public override bool Update()
    {
        if (loadState == LoadState.Init)
            return true;
        if (isDone)
        {
            Complete();
            return false;
        }

        if (!bundles.IsReady(out _))
            return true;
        End();
        return false;
    }

    public override void LoadImmediate() { }

    public override void Unload()
    {
        if (loadState == LoadState.Unload)
            return;
        MarkUnloaded();
        bundles.Release();
    }

    private void End()
    {
        if (bundle == null)
            error = "request == null";
        else if (!bundles.IsReady(out string? reason) || reason != null)
            error = reason;
        loadState = LoadState.Loaded;
    }
}
