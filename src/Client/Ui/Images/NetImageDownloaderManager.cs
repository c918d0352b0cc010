using System.Runtime.InteropServices;
using BrennAsset;
using Engine.Application;
using QUON.Common;

/// <summary>Loads textures from URLs, shares them between callers and caches the files on disk.</summary>
public class NetImageDownloaderManager : StageBehaviourSingle<NetImageDownloaderManager>
{
    private const string TEXTURE_PATH = "cacheTexture";
    private const float TRY_AGAIN_CD = 0.5f;
    private const float CLEAR_CD = 5;
    // If all images of a long list shared a slow line at once, none would arrive in time.
    private const int MaxDownloadsPerServer = 16;

    private readonly Dictionary<string, NetImageDownloader> mLoaderMap = [];
    private readonly List<NetImageDownloader> mLoaderList = [];
    private readonly List<string> mTempList = [];
    private readonly Dictionary<string, int> downloads = [];
    private float tryAgainTime;
    private float mNextClearTime;

    private static string CacheFolder => $"{PathHelper.GetPersistentRootPath()}/{TEXTURE_PATH}";

    /// <summary>
    /// Passes the texture to the callback on the main thread, immediately when it is already loaded. The manager owns the texture:
    /// pair each call with <see cref="UnLoadTexture"/>. A failed load invokes no callback until a later call for the same URL
    /// finds it failed; then all pending callbacks get null.
    /// </summary>
    public void LoadTexture(string? serverFullPath, NetImageDownloader.TextureCallBack? callBack = null)
    {
        if (string.IsNullOrEmpty(serverFullPath))
            return;
        if (!mLoaderMap.TryGetValue(serverFullPath, out NetImageDownloader? loader))
        {
            loader = SimplePool.Rent<NetImageDownloader>();
            loader.downloadPath = serverFullPath;
            mLoaderMap.Add(serverFullPath, loader);
            mLoaderList.Add(loader);
        }

        loader.AddToDoFunc(callBack);
        switch (loader.status)
        {
            case EAssetDataStatus.Success or EAssetDataStatus.Fail:
                loader.InvokeCallBack();
                break;
            case EAssetDataStatus.None:
                loader.status = EAssetDataStatus.Loading;
                string file = $"{CacheFolder}/{HashUtility.StringMD5(serverFullPath)}";
                if (File.Exists(file))
                    loader.LoadTextureFromLocal(file);
                else
                    loader.DownloadToLocal(file);
                break;
        }
    }

    /// <summary>Releases a reference; pass the same, non-null callback as to <see cref="LoadTexture"/>. Unused textures are destroyed.</summary>
    public void UnLoadTexture(string? serverFullPath, NetImageDownloader.TextureCallBack? callBack)
    {
        if (callBack != null && !string.IsNullOrEmpty(serverFullPath) && mLoaderMap.TryGetValue(serverFullPath, out NetImageDownloader? loader))
            loader.RemoveToDoFunc(callBack);
    }

    public Dictionary<string, NetImageDownloader> GetLoaderMap() => mLoaderMap;

    /// <summary>Whether the last attempt to load this URL has failed. The waiting callbacks aren't invoked then.</summary>
    internal bool HasFailed(string url) =>
        mLoaderMap.TryGetValue(url, out NetImageDownloader? loader) && loader is { status: EAssetDataStatus.Fail, tryCounter: <= 0 };

    /// <summary>Returns false while enough other images come from the same server: try again in the next frame.</summary>
    internal bool TryBeginDownload(string server) =>
        CollectionsMarshal.GetValueRefOrAddDefault(downloads, server, out _)++ < MaxDownloadsPerServer;

    protected override void OnInit()
    {
        SimplePool.GetInstance().Register<NetImageDownloader>(null, NetImageDownloader.Recycle);
        Directory.CreateDirectory(CacheFolder);
        mNextClearTime = Time.Now + CLEAR_CD;
    }

    protected override void OnUpdate(float deltaTime)
    {
        downloads.Clear();
        foreach (NetImageDownloader loader in mLoaderList)
        {
            if (loader.IsTransferring)
                TryBeginDownload(loader.Server);
        }

        float now = Time.Now;
        if (now >= tryAgainTime)
        {
            tryAgainTime = now + TRY_AGAIN_CD;
            TryAgain();
        }

        if (now >= mNextClearTime)
        {
            DropUnused();
            mNextClearTime = now + CLEAR_CD;
        }
    }

    private void TryAgain()
    {
        foreach (NetImageDownloader loader in mLoaderList)
        {
            if (loader.status != EAssetDataStatus.Fail || loader.tryCounter <= 0)
                continue;
            loader.tryCounter--;
            loader.status = EAssetDataStatus.Loading;
            loader.TryDownloadToLocal();
        }
    }

    private void DropUnused()
    {
        foreach (var (url, loader) in mLoaderMap)
        {
            if (loader.GetRef() == 0)
                mTempList.Add(url);
        }

        foreach (string url in mTempList)
        {
            mLoaderMap.Remove(url, out NetImageDownloader? loader);
            mLoaderList.Remove(loader!);
            SimplePool.Recycle(loader);
        }

        mTempList.Clear();
    }
}
