using BrennAsset;

namespace varn;

/// <summary>A bundle that is read by a web request.</summary>
public class WebBundleRequest : BundleRequest
{
    private const int Retries = 3;

    private LoadWebBundleOrFileOperation? _operation;

    public override float progress => loadState == LoadState.Init ? 0 : 1;

    public override void Load()
    {
        _operation = LoadWebBundleOrFileOperation.StartLoadWebBundle(url, Retries);
        loadState = LoadState.Loading;
    }

    public override bool Update()
    {
        if (loadState != LoadState.Loading)
            return base.Update();
        if (_operation is { IsDone: false })
            return true;
        if (_operation == null)
            error = "_operation isNull";
        else if (_operation.Status == EOperationStatus.Failed)
            error = _operation.Error;
        else if ((asset = _operation.GetBundle()) == null)
            error = "assetBundle = null";
        loadState = LoadState.Loaded;
        return false;
    }

    public override void Unload()
    {
        _operation = null;
        base.Unload();
    }
}
