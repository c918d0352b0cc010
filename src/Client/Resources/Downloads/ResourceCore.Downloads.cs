using BrennAsset;
using Engine.Application;
using QUON.Downloader;

namespace varn;

// The background download of all missing bundles, and on-demand downloads of bundles that a request waits for.
public partial class ResourceCore
{
    // The bundles requested through DownBundle, by save path. They stay here when their download is stopped.
    private readonly Dictionary<string, (BundleInfo Info, Action<bool, DownloaderTaskData>? CallBack)> awaitedBundles = [];
    private Action<uint, uint, uint, uint, bool>? onUpdateUIAction;

    /// <summary>Created for the first download; null again once all downloads have succeeded.</summary>
    public DownloaderManager? DownloaderMgr { get; private set; }

    /// <inheritdoc cref="DownloaderManager.IsRetryPending"/>
    internal bool IsRetryPending => DownloaderMgr is { IsRetryPending: true };

    /// <summary>Adds a bundle's file to the cache index, unless it is there.</summary>
    public static void RecordBundleFile(PackageBundle bundle)
    {
        // Raw files with equal content share one hash, and so one entry.
        if (!CacheSystem.IsCached(bundle.PackageName, bundle.FileHash))
            CacheSystem.RecordFile(bundle.PackageName, bundle.FileHash, new(bundle.CachedDataFilePath, bundle.FileCRC, bundle.FileSize));
    }

    /// <summary>The downloader's callback for a finished file: adds it to the cache index.</summary>
    public static void LoadFileSuccess(DownloaderTaskData taskData)
    {
        if (taskData.userData is BundleInfo info)
            RecordBundleFile(info.Bundle);
    }

    /// <summary>True once the background download has completed, in this start or an earlier one.</summary>
    public bool IsMiniOver() => Preferences.GetInt(BrennAssetDefine.MINI_IS_OVER) == 1;

    /// <summary>What the background download would fetch now.</summary>
    public List<BundleInfo> GetMiniLoadList() => GetMiniLoadList(out _, out _);

    /// <summary>
    /// Starts the background download of all missing bundles that have neither a base tag nor a lazy tag, and goes on with the downloads that
    /// loads wait for.
    /// </summary>
    public void StartMiniUpdate()
    {
        ContinueLoads();
        QueueMissing();
        DownloaderMgr?.ResumeDownload();
        Run();
    }

    /// <summary>
    /// Sets the progress listener and invokes it immediately. Its arguments: files done, total files, bytes done, total bytes,
    /// and whether a download is active. It is dropped when the download completes.
    /// </summary>
    public void SetUpdateUIAction(Action<uint, uint, uint, uint, bool>? action)
    {
        onUpdateUIAction = action;
        OnUpdateProgress();
    }

    /// <summary>Downloads one bundle ahead of all others, retrying until it succeeds. The callback is invoked then, on the main thread.</summary>
    public void DownBundle(BundleInfo bundleInfo, Action<bool, DownloaderTaskData>? callBack)
    {
        string path = bundleInfo.Bundle.CachedDataFilePath;
        awaitedBundles[path] = (bundleInfo, awaitedBundles.GetValueOrDefault(path).CallBack + callBack);
        if (Enqueue(bundleInfo))
            Run();
    }

    public DownloaderTaskData? GetDownTaskDataBySavePath(string savePath) => DownloaderMgr?.GetDownTaskDataBySavePath(savePath);

    /// <summary>Moves a task to the front of the background download's queue.</summary>
    public void SetFirstDownload(DownloaderTaskData taskData) => DownloaderMgr?.SetFirstDownload(taskData);

    /// <summary>
    /// Stops all downloads without invoking their callbacks. Those that loads wait for go on after the next update or with
    /// <see cref="StartMiniUpdate"/>.
    /// </summary>
    public void ClearDownload()
    {
        // First, because it passes on the files that loads wait for.
        if (LazyTagDownloadManager.CheckInstance())
            LazyTagDownloadManager.GetInstance().Stop(notify: false);
        DownloaderMgr?.Stop(notify: false);
    }

    protected override void OnDestroyed()
    {
        DownloaderMgr?.Dispose();
        base.OnDestroyed();
    }

    /// <summary>Queues a bundle's file in a downloader, which verifies its size and hash.</summary>
    internal static DownloaderTaskData AddTask(DownloaderManager downloader, BundleInfo info, Action<bool, DownloaderTaskData>? callBack, bool putFirst)
    {
        PackageBundle bundle = info.Bundle;
        string path = bundle.CachedDataFilePath, hash = bundle.FileHash;
        uint size = (uint)bundle.FileSize;
        // The file arrived just as its run was stopped. The downloader accepts such a file without reporting it.
        if (File.Exists(path))
            RecordBundleFile(bundle);
        return info.RemoteMainURLs is { Length: > 0 } urls
            ? downloader.AddTaskData(urls, path, hash, size, hash, checkHash: true, resume: true, callBack, info, putFirst)
            : downloader.AddTaskData(info.RemoteMainURL, path, hash, size, hash, checkHash: true, resume: true, callBack, info, putFirst);
    }

    /// <summary>Fetches the bundles that loads wait for, whose download may have been stopped.</summary>
    internal void ContinueLoads()
    {
        foreach (string path in awaitedBundles.Keys.ToArray())
        {
            // A callback may have taken care of it.
            if (!awaitedBundles.Remove(path, out var awaited))
                continue;
            BundleInfo info = awaited.Info;
            // After an update, the server may no longer have the old file.
            if (BrennAssets.GetPackage(info.Bundle.PackageName)?.GetAssetSystemImpl()?.BundleServices.GetBundleInfoByBundleName(info.Bundle.BundleName) is
                { LoadMode: BundleInfo.ELoadMode.LoadFromRemote or BundleInfo.ELoadMode.LoadFromCache } current)
                info = current;
            DownBundle(info, awaited.CallBack);
        }
    }

    private static string[] ForegroundTags
    {
        get
        {
            BrennAssetConfig config = BrennAssetConfig.BrennAssetCfgInstance;
            return [.. config.BaseTagList, .. config.LazyTagList];
        }
    }

    private void InitDownloader()
    {
        if (DownloaderMgr != null)
            return;
        DownloaderMgr = DownloaderManager.Create(1);
        DownloaderMgr.SetLimitSpeed(true);
        DownloaderMgr.OnLoadFileSuccess = LoadFileSuccess;
        DownloaderMgr.OnUpdateEnd = OnUpdateEnd;
        DownloaderMgr.OnUpdateProgress = OnUpdateProgress;
        DownloaderMgr.KeepsTrying = true;
    }

    private static List<BundleInfo> GetMiniLoadList(out uint count, out long size)
    {
        (count, size) = (0, 0);
        return BrennAssets.GetDownloadListByFilterTags(ForegroundTags, ref count, ref size, needFilter: true) ?? [];
    }

    /// <summary>Queues the background download. Usually there is nothing to fetch, because an update fetches everything before the game starts.</summary>
    private void QueueMissing()
    {
        List<BundleInfo> list = GetMiniLoadList(out uint count, out long size);
        foreach (BundleInfo info in list)
        {
            // Inside the loop: a file that has arrived unreported invokes callbacks, which may end the downloader.
            InitDownloader();
            // The callback serves requests that already wait for one of these files.
            AddTask(DownloaderMgr!, info, OnBundleDownloaded, putFirst: false);
        }

        if (list.Count > 0)
        {
            DownloaderMgr?.SetOffset(count, size);
            // The offset has the files that loads have fetched in this run.
            DownloaderMgr?.Ready();
        }

        Log.Warning(list.Count > 0 ? $"【MINI】start download {list.Count}" : "【MINI】no mini resource need download ~~~~~");
    }

    /// <summary>Queues a bundle ahead of the others. False if a download by tag already has it.</summary>
    private bool Enqueue(BundleInfo info)
    {
        if (LazyTagDownloadManager.CheckInstance() && LazyTagDownloadManager.GetInstance().GetDownTaskData(info.Bundle.CachedDataFilePath) is { } task)
        {
            // Subscribe once, and keep the tag's own handler.
            task.onLoadCallBackEx -= OnBundleDownloaded;
            task.onLoadCallBackEx += OnBundleDownloaded;
            LazyTagDownloadManager.GetInstance().SetFirstDownload(task);
            SetFirstDownload(task);
            return false;
        }

        InitDownloader();
        AddTask(DownloaderMgr!, info, OnBundleDownloaded, putFirst: true);
        return true;
    }

    /// <summary>Starts the downloader unless it is running. The run may end within this call.</summary>
    private void Run()
    {
        if (DownloaderMgr is not { IsLoading: false } downloader)
            return;
        downloader.Ready();
        downloader.Start(this);
    }

    private void OnBundleDownloaded(bool result, DownloaderTaskData task)
    {
        if (result && awaitedBundles.Remove(task.saveFilePath, out var awaited))
            Callbacks.Run(awaited.CallBack, task, static (callBack, task) => callBack(true, task));
    }

    private void OnUpdateProgress()
    {
        if (onUpdateUIAction == null)
            return;
        (uint, uint, uint, uint, bool) progress = default;
        if (DownloaderMgr is { } manager)
            progress = (manager.GetCurLoadCount(), manager.GetTotalDownCount(), (uint)manager.GetShowDownSize(), (uint)manager.GetTotalDownSize(), true);
        Report(onUpdateUIAction, progress);
    }

    private static void Report(Action<uint, uint, uint, uint, bool>? listener, (uint Done, uint All, uint DoneSize, uint Size, bool IsLoading) progress) =>
        Callbacks.Run(listener, progress, static (listener, now) => listener(now.Done, now.All, now.DoneSize, now.Size, now.IsLoading));

    private void OnUpdateEnd(bool complete, int errorCode)
    {
        if (!complete)
        {
            Log.Warning("【MINI】resource download failed retry !!!");
            return;
        }

        Log.Warning("【MINI】all resource download success^^!");
        DownloaderMgr?.Dispose();
        DownloaderMgr = null;
        Report(Callbacks.Take(ref onUpdateUIAction), default);
        if (IsMiniOver())
            return;
        Preferences.SetInt(BrennAssetDefine.MINI_IS_OVER, 1);
        // If that fails, the next save writes the flag.
        Callbacks.Run(Preferences.Save);
    }
}
