using System.Collections;
using BrennAsset;
using Engine.Application;
using Engine.Scene;
using QUON.Downloader;

namespace varn;

// The download of all remaining bundles in the background, and of single ones that a request waits for.
public partial class ResourceCore
{
    private const float RestartPause = 1;

    // Single bundles that somebody waits for, by the path of their file. A failed run ends their tasks, not the wait.
    private readonly Dictionary<string, WantedBundle> wanted = [];
    // The save paths of the files that ended a run, the latest last.
    private readonly List<string> failedPaths = [];
    private Action<uint, uint, uint, uint, bool>? onUpdateUIAction;
    private Routine? restart;

    /// <summary>There while something is to be downloaded.</summary>
    public DownloaderManager? DownloaderMgr { get; private set; }

    /// <summary>True while failed downloads wait for their next attempt.</summary>
    internal bool IsRetryPending => restart != null;

    /// <summary>Enters a file that lies in the cache now.</summary>
    public static void RecordBundleFile(PackageBundle bundle)
    {
        // Two raw files of equal content are one file.
        if (!CacheSystem.IsCached(bundle.PackageName, bundle.FileHash))
            CacheSystem.RecordFile(bundle.PackageName, bundle.FileHash, new(bundle.CachedDataFilePath, bundle.FileCRC, bundle.FileSize));
    }

    /// <summary>A downloader has finished a file.</summary>
    public static void LoadFileSuccess(DownloaderTaskData taskData)
    {
        if (taskData.userData is BundleInfo info)
            RecordBundleFile(info.Bundle);
    }

    /// <summary>Whether everything has been downloaded once.</summary>
    public bool IsMiniOver() => Preferences.GetInt(BrennAssetDefine.MINI_IS_OVER) == 1;

    /// <summary>What the background download would fetch now.</summary>
    public List<BundleInfo> GetMiniLoadList() => GetMiniLoadList(out _, out _);

    /// <summary>Begins to download all bundles that are missing and carry none of the set tags.</summary>
    public void StartMiniUpdate()
    {
        LoadReady();
        StartLoad();
    }

    /// <summary>Sets who is told the files and bytes that are there and those in all; the last value is false when it is over.</summary>
    public void SetUpdateUIAction(Action<uint, uint, uint, uint, bool>? action)
    {
        onUpdateUIAction = action;
        OnUpdateProgress();
    }

    /// <summary>Fetches one bundle before all others. The callback comes when it is there, however many tries that takes.</summary>
    public void DownBundle(BundleInfo bundleInfo, Action<bool, DownloaderTaskData>? callBack)
    {
        string path = bundleInfo.Bundle.CachedDataFilePath;
        if (!wanted.TryGetValue(path, out WantedBundle? bundle))
            wanted.Add(path, bundle = new WantedBundle(bundleInfo));
        if (callBack != null)
            bundle.CallBack += task => callBack(true, task);
        if (Fetch(bundleInfo))
            Run();
    }

    public DownloaderTaskData? GetDownTaskDataBySavePath(string savePath) => DownloaderMgr?.GetDownTaskDataBySavePath(savePath);

    /// <summary>Fetches a file of the background download next.</summary>
    public void SetFirstDownload(DownloaderTaskData taskData) => DownloaderMgr?.SetFirstDownload(taskData);

    /// <summary>Ends all downloads; nobody who waits for one is told.</summary>
    public void ClearDownload()
    {
        wanted.Clear();
        failedPaths.Clear();
        StopRoutine(restart);
        restart = null;
        DownloaderMgr?.Stop(false);
        if (LazyTagDownloadManager.CheckInstance())
            LazyTagDownloadManager.GetInstance().Stop(false);
        CorvoPackage.GetAssetSystemImpl()?.ForgetDownloads();
        MainPackage.GetAssetSystemImpl()?.ForgetDownloads();
    }

    protected override void OnDestroyed()
    {
        DownloaderMgr?.Dispose();
        base.OnDestroyed();
    }

    /// <summary>Adds a bundle's file to a downloader. Changed on the way, it does not pass for the file.</summary>
    internal static DownloaderTaskData AddTask(DownloaderManager downloader, BundleInfo info, Action<bool, DownloaderTaskData>? callBack, bool putFirst)
    {
        PackageBundle bundle = info.Bundle;
        string path = bundle.CachedDataFilePath, hash = bundle.FileHash;
        uint size = (uint)bundle.FileSize;
        // It arrived just as its run was stopped. The downloader accepts such a file without reporting it.
        if (File.Exists(path))
            RecordBundleFile(bundle);
        return info.RemoteMainURLs is { Length: > 0 } urls
            ? downloader.AddTaskData(urls, path, hash, size, hash, true, true, callBack, info, putFirst)
            : downloader.AddTaskData(info.RemoteMainURL, path, hash, size, hash, true, true, callBack, info, putFirst);
    }

    /// <summary>Remembers which file ended a run. The other files of that run fail with it, but without an error code.</summary>
    internal void NoteResult(DownloaderTaskData task)
    {
        if (!task.result && task.errorCode == DownloadErrorCodeDefine.SUCCESS)
            return;
        failedPaths.Remove(task.saveFilePath);
        if (!task.result)
            failedPaths.Add(task.saveFilePath);
    }

    /// <summary>One failure ends a whole run, so a file that the server lacks would block everything behind it.</summary>
    internal void QueueFailedLast()
    {
        DownloaderManager? tags = LazyTagDownloadManager.CheckInstance() ? LazyTagDownloadManager.GetInstance().DownloaderMgr : null;
        foreach (string path in failedPaths)
        {
            DownloaderMgr?.SetLastDownload(path);
            tags?.SetLastDownload(path);
        }
    }

    private static List<BundleInfo> GetMiniLoadList(out uint count, out long size)
    {
        (count, size) = (0, 0);
        BrennAssetConfig config = BrennAssetConfig.BrennAssetCfgInstance;
        return BrennAssets.GetDownloadListByFilterTags([.. config.BaseTagList, .. config.LazyTagList], ref count, ref size, true) ?? [];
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
        DownloaderMgr.m_RetryRepeat = true;
    }

    private void LoadReady()
    {
        List<BundleInfo> list = GetMiniLoadList(out uint count, out long size);
        if (list.Count == 0)
        {
            Log.Warning("【MINI】no mini resource need download ~~~~~");
            return;
        }

        InitDownloader();
        DownloaderMgr!.SetOffset(count, size);
        // Somebody may wait for one of them already.
        foreach (BundleInfo info in list)
            AddTask(DownloaderMgr, info, OnWantedLoaded, putFirst: false);
        Log.Warning($"【MINI】start download {list.Count}");
        if (!DownloaderMgr.IsLoading)
            DownloaderMgr.Ready();
    }

    private void StartLoad()
    {
        if (DownloaderMgr?.GetTotalDownCount() > 0)
            DownloaderMgr.Start(this);
    }

    /// <summary>Puts a single bundle on its way; false when the download of a tag fetches it.</summary>
    private bool Fetch(BundleInfo info)
    {
        if (LazyTagDownloadManager.CheckInstance() && LazyTagDownloadManager.GetInstance().GetDownTaskData(info.Bundle.CachedDataFilePath) is { } task)
        {
            // The tag's own callback may be there, too.
            task.onLoadCallBackEx -= OnWantedLoaded;
            task.onLoadCallBackEx += OnWantedLoaded;
            LazyTagDownloadManager.GetInstance().SetFirstDownload(task);
            SetFirstDownload(task);
            return false;
        }

        InitDownloader();
        AddTask(DownloaderMgr!, info, OnWantedLoaded, putFirst: true);
        return true;
    }

    /// <summary>Starts the downloader unless it runs. It may end within the call.</summary>
    private void Run()
    {
        if (DownloaderMgr is not { IsLoading: false } downloader)
            return;
        downloader.Ready();
        downloader.Start(this);
    }

    private void OnWantedLoaded(bool result, DownloaderTaskData task)
    {
        NoteResult(task);
        if (!result)
        {
            if (wanted.ContainsKey(task.saveFilePath))
                RestartLater();
            return;
        }

        HurryFailedWanted();
        if (!wanted.Remove(task.saveFilePath, out WantedBundle? bundle))
            return;
        RecordBundleFile(bundle.Info.Bundle);
        Callbacks.Run(bundle.CallBack, task);
    }

    /// <summary>The server works again. A file that a load waits for gets one early retry, or a short outage would put it behind the whole background download.</summary>
    private void HurryFailedWanted()
    {
        foreach (string path in failedPaths)
        {
            if (!wanted.TryGetValue(path, out WantedBundle? bundle) || bundle.HadEarlyRetry)
                continue;
            bundle.HadEarlyRetry = true;
            DownloaderMgr?.SetFirstDownload(GetDownTaskDataBySavePath(path));
        }
    }

    private void OnUpdateProgress()
    {
        if (onUpdateUIAction == null)
            return;
        if (DownloaderMgr is { } downloader)
            onUpdateUIAction(downloader.GetCurLoadCount(), downloader.GetTotalDownCount(), (uint)downloader.GetShowDownSize(), (uint)downloader.GetTotalDownSize(), true);
        else
            onUpdateUIAction(0, 0, 0, 0, false);
    }

    private void OnUpdateEnd(bool complete, int errorCode)
    {
        if (!complete)
        {
            Log.Warning("【MINI】resource download failed retry !!!");
            RestartLater();
            return;
        }

        // Only single bundles were fetched meanwhile; the failed files are still to come.
        if (IsRetryPending)
            return;
        Log.Warning("【MINI】all resource download success^^!");
        DownloaderMgr?.Dispose();
        DownloaderMgr = null;
        Action<uint, uint, uint, uint, bool>? listener = onUpdateUIAction;
        onUpdateUIAction = null;
        listener?.Invoke(0, 0, 0, 0, false);
        // The run may have held nothing but single bundles.
        if (IsMiniOver() || GetMiniLoadList().Count > 0)
            return;
        Preferences.SetInt(BrennAssetDefine.MINI_IS_OVER, 1);
        try
        {
            Preferences.Save();
        }
        catch (Exception e)
        {
            // The download is over all the same, and the word is saved with the next one.
            Log.Exception(e);
        }
    }

    private void RestartLater() => restart ??= StartRoutine(Restart());

    /// <summary>A server that lacks a file, or a lost network, would fail again at once.</summary>
    private IEnumerator Restart()
    {
        do
            yield return Wait.RealSeconds(RestartPause);
        while (Device.Reachability == Reachability.None);
        restart = null;
        LoadReady();
        foreach (WantedBundle bundle in wanted.Values.ToArray())
            Fetch(bundle.Info);
        QueueFailedLast();
        Run();
    }

    private sealed class WantedBundle(BundleInfo info)
    {
        public BundleInfo Info { get; } = info;

        public Action<DownloaderTaskData>? CallBack { get; set; }

        public bool HadEarlyRetry { get; set; }
    }
}
