using BrennAsset;

namespace varn;

/// <summary>Loads a bundle by web request.</summary>
public class WebBundleRequest : BundleRequest
{
    private const int Retries = 3;

    private LoadWebBundleOrFileOperation? operation;

    public override float progress => loadState == LoadState.Init ? 0 : 1;

    public override void Load()
    {
        operation = LoadWebBundleOrFileOperation.StartLoadWebBundle(url, Retries);
        loadState = LoadState.Loading;
    }

    public override bool Update()
    {
        if (loadState != LoadState.Loading)
            return base.Update();
        if (operation is { IsDone: false })
            return true;
        if (operation == null)
            error = "_operation isNull";
        else if (operation.Status == EOperationStatus.Failed)
            error = operation.Error;
        else if ((asset = operation.GetBundle()) == null)
            error = "assetBundle = null";
        loadState = LoadState.Loaded;
        return false;
    }

    public override void Unload()
    {
        operation = null;
        base.Unload();
    }
}
