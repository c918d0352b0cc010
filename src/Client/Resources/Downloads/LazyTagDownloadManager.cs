using BrennAsset;
using QUON.Downloader;

namespace varn;

/// <summary>Downloads bundles by tag. A file that the background download has queued too is fetched only once.</summary>
public class LazyTagDownloadManager : StageBehaviourSingle<LazyTagDownloadManager>
{
    public DownloaderManager? DownloaderMgr { get; private set; }

    /// <summary>One downloader for each tag that was requested.</summary>
    public List<LazyTagDownloader> LazyTagDownloaderList { get; } = [];

    /// <summary>The pending download tasks, by save path.</summary>
    public Dictionary<string, DownloaderTaskData> DownloadTaskMap { get; } = [];

    public LazyTagDownloader? GetLazyTagDownloader(string? tag)
    {
        if (string.IsNullOrEmpty(tag))
            return null;
        if (LazyTagDownloaderList.Find(known => known.LazyTag == tag) is { } present)
            return present;
        var downloader = new LazyTagDownloader(tag);
        InitLazyTag(downloader);
        LazyTagDownloaderList.Add(downloader);
        return downloader;
    }

    public DownloaderTaskData? GetDownTaskData(string url) => DownloadTaskMap.GetValueOrDefault(url);

    public void SetFirstDownload(DownloaderTaskData taskData) => DownloaderMgr?.SetFirstDownload(taskData);

    /// <summary>The bytes received so far for the unfinished files among these save paths.</summary>
    public uint GetLoadSize(List<string> urlList)
    {
        uint size = 0;
        foreach (string path in urlList)
        {
            if (DownloadTaskMap.TryGetValue(path, out DownloaderTaskData? task))
                size += task.curDownSize;
        }

        return size;
    }

    /// <summary>Cancels all downloads by tag. They go on only after an update. With <paramref name="notify"/>, each task reports failure.</summary>
    public void Stop(bool notify)
    {
        DownloaderTaskData[] tasks = [.. DownloadTaskMap.Values];
        DownloadTaskMap.Clear();
        if (notify)
        {
            foreach (DownloaderTaskData task in tasks)
                task.SetLoadResult(false);
        }

        DownloaderMgr?.Stop(notify: false);
        // Loads that wait for one of these files still need it.
        ResourceCore.GetInstance().ContinueLoads();
    }

    /// <summary>Downloads what the incomplete tags still lack in the current version. An update has stopped their downloads.</summary>
    internal void Restart()
    {
        Stop(notify: false);
        foreach (LazyTagDownloader downloader in LazyTagDownloaderList.FindAll(static downloader => !downloader.IsOK))
        {
            downloader.Clear();
            InitLazyTag(downloader);
        }
    }

    internal void LoadFileSuccess(bool res, DownloaderTaskData taskData)
    {
        if (!res)
            return;
        DownloadTaskMap.Remove(taskData.saveFilePath);
        // By index: a callback may request another tag.
        for (int i = 0; i < LazyTagDownloaderList.Count; i++)
            LazyTagDownloaderList[i].OnOneDataLoaded(taskData);
    }

    protected override void OnDestroyed()
    {
        DownloaderMgr?.Dispose();
        base.OnDestroyed();
    }

    private void InitLazyTag(LazyTagDownloader downloader)
    {
        foreach (BundleInfo info in BrennAssets.GetDownloadListByTags([downloader.LazyTag]) ?? [])
        {
            string path = info.Bundle.CachedDataFilePath;
            if (DownloadTaskMap.ContainsKey(path))
                continue;
            DownloaderTaskData task = Enqueue(info);
            if (task.result)
                continue;
            downloader.AddDownTaskData(task);
            DownloadTaskMap.Add(path, task);
        }

        downloader.CheckOK();
        Run();
    }

    private void InitDownloader()
    {
        if (DownloaderMgr != null)
            return;
        DownloaderMgr = DownloaderManager.Create(1);
        DownloaderMgr.OnLoadFileSuccess = ResourceCore.LoadFileSuccess;
        DownloaderMgr.OnUpdateProgress = OnUpdateProgress;
        DownloaderMgr.KeepsTrying = true;
    }

    /// <summary>Queues a file, or returns the background download's task if that has queued it already.</summary>
    private DownloaderTaskData Enqueue(BundleInfo info)
    {
        InitDownloader();
        ResourceCore core = ResourceCore.GetInstance();
        if (core.GetDownTaskDataBySavePath(info.Bundle.CachedDataFilePath) is not { result: false } shared)
            return ResourceCore.AddTask(DownloaderMgr!, info, LoadFileSuccess, putFirst: false);
        shared.onLoadCallBackEx -= LoadFileSuccess;
        shared.onLoadCallBackEx += LoadFileSuccess;
        core.SetFirstDownload(shared);
        return shared;
    }

    private void Run()
    {
        if (DownloadTaskMap.Count == 0 || DownloaderMgr is not { IsLoading: false } downloader)
            return;
        downloader.Ready();
        downloader.Start(this);
    }

    private void OnUpdateProgress()
    {
        for (int i = 0; i < LazyTagDownloaderList.Count; i++)
        {
            if (!LazyTagDownloaderList[i].IsOK)
                LazyTagDownloaderList[i].UpdateUI();
        }
    }
}
