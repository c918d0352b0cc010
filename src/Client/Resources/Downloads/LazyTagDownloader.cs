using Engine.Application;
using QUON.Downloader;

namespace varn;

/// <summary>The download of all bundles with one tag, for a feature that needs them.</summary>
public class LazyTagDownloader
{
    private readonly List<string> mDownList = [];

    internal LazyTagDownloader(string lazyTag) => LazyTag = lazyTag;

    /// <summary>True once all files of the tag have been downloaded.</summary>
    public bool IsOK { get; private set; }

    public string LazyTag { get; }

    public Action? OnSuccessAction { get; private set; }

    public Action? OnUpdateUIAction { get; private set; }

    public uint totalSize { get; private set; }

    public uint loadSize { get; private set; }

    public int totalCount { get; private set; }

    /// <summary>Returns the tag's shared downloader; the first call starts the download. Null for a null or empty tag.</summary>
    public static LazyTagDownloader? Create(string? lazyTag) =>
        string.IsNullOrEmpty(lazyTag) ? null : LazyTagDownloadManager.GetInstance().GetLazyTagDownloader(lazyTag);

    /// <summary>Sets the callback that is invoked once, on the main thread, when all files have arrived; immediately if they already have.</summary>
    public void SetSuccessNotify(Action? action)
    {
        OnSuccessAction = action;
        if (action != null)
            CheckOK();
    }

    /// <summary>Sets the progress callback and invokes it immediately. It is dropped when the download completes.</summary>
    public void SetUpdateAIAction(Action? action)
    {
        OnUpdateUIAction = action;
        Callbacks.Run(action);
    }

    public void UpdateUI() => Callbacks.Run(OnUpdateUIAction);

    public int GetTotalCount() => totalCount;

    public int GetDownCount() => totalCount - mDownList.Count;

    public uint GetTotalSize() => totalSize;

    /// <summary>The bytes downloaded so far, including those of unfinished files.</summary>
    public uint GetLoadSize() => loadSize + LazyTagDownloadManager.GetInstance().GetLoadSize(mDownList);

    internal void Clear()
    {
        mDownList.Clear();
        (totalCount, totalSize, loadSize) = (0, 0, 0);
    }

    internal void AddDownTaskData(DownloaderTaskData data)
    {
        totalCount++;
        totalSize += data.downSize;
        mDownList.Add(data.saveFilePath);
    }

    internal void OnOneDataLoaded(DownloaderTaskData data)
    {
        if (!mDownList.Remove(data.saveFilePath))
            return;
        loadSize += data.downSize;
        CheckOK();
    }

    internal void CheckOK()
    {
        IsOK = mDownList.Count == 0;
        if (!IsOK)
            return;
        Action? update = OnUpdateUIAction, success = OnSuccessAction;
        (OnUpdateUIAction, OnSuccessAction) = (null, null);
        Callbacks.Run(update);
        Callbacks.Run(success);
    }
}
