using BrennAsset;
using Engine.Application;
using Engine.Assets;

namespace varn;

/// <summary>A bundle that is opened within the call.</summary>
public class BundleRequest : AssetRequest
{
    protected Loading<Bundle>? _request;

    /// <summary>Whether it takes several frames.</summary>
    public bool IsAsync { get; protected init; }

    public string FileLoadPath { get; set; } = "";

    public Bundle? assetBundle
    {
        get => asset as Bundle;
        set => asset = value;
    }

    /// <summary>Whether a bundle that needs this one is still there.</summary>
    public bool HasParentBundle()
    {
        if (mainBundle.Bundle.GetParentBundleNames(assetSystemImpl) is not { } parents)
            return false;
        foreach (string parent in parents)
        {
            if (assetSystemImpl.CheckBundleDestroyed(parent))
                return true;
        }

        return false;
    }

    public override void Release()
    {
        base.Release();
        if (refCount == 0)
            assetSystemImpl.UnusedBundleDirty = true;
    }

    public override void Load()
    {
        bool offset = HasOffset();
        if (!offset)
            asset = Bundle.Open(FileLoadPath);
        else if (assetSystemImpl.DecryptionServices is { } services)
            asset = Bundle.Open(FileLoadPath, services.LoadFromFileOffset(FileInfo));
        if (assetBundle == null)
            FailToOpen($"{url} LoadFromFile failed.");
        else
            loadState = LoadState.Loaded;
    }

    public override bool Update()
    {
        if (!isDone)
            return true;
        Complete();
        return false;
    }

    public override void LoadImmediate() { }

    public override void Unload()
    {
        if (loadState == LoadState.Unload)
            return;
        _request?.Dispose();
        _request = null;
        Bundle? bundle = assetBundle;
        asset = null;
        EndUnloaded();
        if (bundle != null)
            bundle.Unload();
    }

    /// <summary>Begins to open the file on another thread.</summary>
    protected void StartOpening()
    {
        if (!HasOffset())
            _request = Bundle.OpenAsync(FileLoadPath);
        else if (assetSystemImpl.DecryptionServices is { } services)
            _request = Bundle.OpenAsync(FileLoadPath, services.LoadFromFileOffset(FileInfo));
        if (_request == null)
            FailToOpen($"{url} LoadFromFile failed.");
        else
            loadState = LoadState.Loading;
    }

    /// <summary>Looks whether the file is open; false when it is over.</summary>
    protected bool UpdateOpening()
    {
        if (loadState == LoadState.Loading && _request is { IsDone: true })
        {
            asset = _request.Result;
            if (assetBundle == null)
                FailToOpen($"unable to load assetBundle:{url}");
            else
                loadState = LoadState.Loaded;
            return false;
        }

        if (!isDone)
            return true;
        Complete();
        return false;
    }

    private DecryptFileInfo FileInfo => new() { BundleName = mainBundle.Bundle.BundleName, FilePath = FileLoadPath };

    private bool HasOffset() => mainBundle.Bundle.LoadMethod switch
    {
        EBundleLoadMethod.Normal => false,
        EBundleLoadMethod.LoadFromFileOffset => true,
        var method => throw new NotImplementedException($"{url}: bundles of the kind {method} can't be opened."),
    };

    private void FailToOpen(string reason)
    {
        // A damaged copy would fail for ever: without it the next load fetches a new one.
        CacheSystem.DiscardIfBroken(mainBundle.Bundle);
        Fail(reason);
    }
}
