using BrennAsset;
using Engine.Application;
using Engine.Assets;
using QUON.Downloader;

namespace varn;

/// <summary>Opens a bundle synchronously; also the base of the asynchronous bundle requests.</summary>
public class BundleRequest : AssetRequest
{
    protected Loading<Bundle>? _request;

    private bool isFileChecked;

    /// <summary>True if this kind of request takes several frames.</summary>
    public bool IsAsync { get; protected init; }

    public string FileLoadPath { get; set; } = "";

    public Bundle? assetBundle
    {
        get => asset as Bundle;
        set => asset = value;
    }

    /// <summary>True while a bundle that depends on this one is loading or loaded.</summary>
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
        if (loadState == LoadState.Loading && _request is { IsDone: true })
        {
            asset = _request.Result;
            if (assetBundle == null)
                FailToOpen($"unable to load assetBundle:{url}");
            else
                loadState = LoadState.Loaded;
            return !isDone;
        }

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
        MarkUnloaded();
        if (bundle != null)
            bundle.Unload();
    }

    /// <summary>Deletes the file of an open bundle if an asset in it turned out to be damaged, so that it doesn't stay in the cache for good.</summary>
    internal void DiscardFileAfterReadError()
    {
        if (isFileChecked || assetBundle is not { HasReadErrors: true })
            return;
        isFileChecked = true;
        DiscardDamagedFile();
    }

    /// <summary>Starts opening the file on a worker thread.</summary>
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

    /// <summary>Downloads the file and then opens it on a worker thread.</summary>
    protected void StartDownload()
    {
        loadState = LoadState.Download;
        ResourceCore.GetInstance().DownBundle(mainBundle, OnLoadResult);
    }

    private bool IsFromCache => FileLoadPath == mainBundle.Bundle.CachedDataFilePath;

    private DecryptFileInfo FileInfo => new() { BundleName = mainBundle.Bundle.BundleName, FilePath = FileLoadPath };

    private bool HasOffset() => mainBundle.Bundle.LoadMethod switch
    {
        EBundleLoadMethod.Normal => false,
        EBundleLoadMethod.LoadFromFileOffset => true,
        var method => throw new NotImplementedException($"{url}: bundles of the kind {method} can't be opened."),
    };

    private void OnLoadResult(bool result, DownloaderTaskData task)
    {
        if (loadState != LoadState.Download || !result || _request != null)
            return;
        FileLoadPath = Accept(task);
        try
        {
            StartOpening();
        }
        catch (Exception e)
        {
            Log.Exception(e);
            Fail(e.Message);
        }
    }

    /// <summary>Deletes a damaged cached file and returns where to get the same bundle instead. Null if the file is intact or has no replacement.</summary>
    private BundleInfo? DiscardDamagedFile()
    {
        PackageBundle bundle = mainBundle.Bundle;
        if (!IsFromCache || !CacheSystem.DiscardIfBroken(bundle))
            return null;
        Log.Warning($"The cached file of {bundle.BundleName} is damaged or missing. The next load downloads it again.");
        // The active manifest may be a newer one by now.
        BundleInfo? replacement = assetSystemImpl.BundleServices.GetBundleInfoByBundleName(bundle.BundleName);
        return bundle.Equals(replacement?.Bundle) ? replacement : null;
    }

    /// <summary>Starts over with another copy if the cached one is damaged or missing; fails otherwise.</summary>
    private void FailToOpen(string reason)
    {
        if (DiscardDamagedFile() is not { } replacement)
        {
            Fail(reason);
            return;
        }

        mainBundle = replacement;
        _request = null;
        if (replacement.LoadMode == BundleInfo.ELoadMode.LoadFromRemote)
        {
            StartDownload();
            return;
        }

        FileLoadPath = replacement.Bundle.StreamingFilePath;
        Load();
    }
}
