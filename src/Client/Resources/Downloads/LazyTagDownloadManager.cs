using System.Collections;
using BrennAsset;
using Engine.Application;
using Engine.Scene;
using QUON.Downloader;

namespace varn;

/// <summary>Downloads bundles by tag, and shares files with the background download.</summary>
public class LazyTagDownloadManager : StageBehaviourSingle<LazyTagDownloadManager>
{
    private const float RestartPause = 1;

    // Those of DownloadTaskMap and those whose task has failed: a failed run ends all its tasks.
    private readonly Dictionary<string, BundleInfo> missing = [];
    private Routine? restart;

    public DownloaderManager? DownloaderMgr { get; private set; }

    /// <summary>One for each tag that was asked for.</summary>
    public List<LazyTagDownloader> LazyTagDownloaderList { get; } = [];

    /// <summary>The files on their way, by the path that they will have.</summary>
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

    /// <summary>The bytes that have arrived of the unfinished files among those named.</summary>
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

    /// <summary>Ends all downloads by tag. Their tags stay incomplete.</summary>
    public void Stop(bool notify)
    {
        DownloaderTaskData[] tasks = [.. DownloadTaskMap.Values];
        missing.Clear();
        DownloadTaskMap.Clear();
        if (notify)
        {
            // Before the downloader stops: it takes the callbacks off.
            foreach (DownloaderTaskData task in tasks)
                task.SetLoadResult(false);
        }

        StopRoutine(restart);
        restart = null;
        DownloaderMgr?.Stop(false);
    }

    internal void LoadFileSuccess(bool res, DownloaderTaskData taskData)
    {
        ResourceCore.GetInstance().NoteResult(taskData);
        if (!res)
        {
            DownloadTaskMap.Remove(taskData.saveFilePath);
            RestartLater();
            return;
        }

        for (int i = 0; i < LazyTagDownloaderList.Count; i++)
            LazyTagDownloaderList[i].OnOneDataLoaded(taskData);
        DownloadTaskMap.Remove(taskData.saveFilePath);
        missing.Remove(taskData.saveFilePath);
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
            if (missing.ContainsKey(path))
                continue;
            DownloaderTaskData task = Fetch(info);
            if (task.result)
                continue;
            downloader.AddDownTaskData(task);
            missing.Add(path, info);
            DownloadTaskMap[path] = task;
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
        DownloaderMgr.OnUpdateEnd = OnUpdateEnd;
        DownloaderMgr.m_RetryRepeat = true;
    }

    /// <summary>Puts a file on its way, or joins the background download if that fetches it.</summary>
    private DownloaderTaskData Fetch(BundleInfo info)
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

    private void OnUpdateEnd(bool complete, int errorCode)
    {
        if (!complete)
            RestartLater();
    }

    private void RestartLater()
    {
        if (missing.Count > 0)
            restart ??= StartRoutine(Restart());
    }

    private IEnumerator Restart()
    {
        do
            yield return Wait.RealSeconds(RestartPause);
        while (Device.Reachability == Reachability.None);
        restart = null;
        foreach ((string path, BundleInfo info) in missing.ToArray())
        {
            if (DownloadTaskMap.ContainsKey(path))
                continue;
            DownloaderTaskData task = Fetch(info);
            if (!task.result)
                DownloadTaskMap[path] = task;
        }

        ResourceCore.GetInstance().QueueFailedLast();
        Run();
    }
}
