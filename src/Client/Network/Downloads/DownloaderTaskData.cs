using Engine.Application;

namespace QUON.Downloader;

/// <summary>One file to download.</summary>
public class DownloaderTaskData
{
    private static readonly Queue<DownloaderTaskData> Cache = new();

    /// <summary>The URL, used when <see cref="downUrls"/> is null or empty.</summary>
    public string downUrl = "";
    /// <summary>Alternative URLs, tried in order.</summary>
    public string[]? downUrls;
    /// <summary>Names the partial file; when empty, the worker writes directly to <see cref="saveFilePath"/>.</summary>
    public string? tmpFileName;
    public string saveFilePath = "";
    /// <summary>The file that the worker writes.</summary>
    public string? downFilePath;
    /// <summary>The expected size in bytes; 0 when unknown.</summary>
    public uint downSize;
    /// <summary>The expected MD5 in lower-case hex.</summary>
    public string? downHash;
    public bool checkHash;
    /// <summary>Whether the worker resets its retry count for this task.</summary>
    public bool reSetRef = true;
    /// <summary>Whether to continue a partial file.</summary>
    public bool resume;
    public object? userData;
    /// <summary>Invoked once with the result, then cleared.</summary>
    public Action<bool, DownloaderTaskData>? onLoadCallBack;
    /// <summary>A second callback, invoked after <see cref="onLoadCallBack"/> and then cleared.</summary>
    public Action<bool, DownloaderTaskData>? onLoadCallBackEx;
    public bool result;
    public uint curDownSize;
    /// <summary>The result of the last attempt; see <see cref="DownloadErrorCodeDefine"/>.</summary>
    public int errorCode;

    static DownloaderTaskData() => App.Ended += Cache.Clear;

    public DownloaderTaskData() { }

    public DownloaderTaskData(string url, uint size, string savePath, string? tempFileName, bool resume)
    {
        downUrl = url;
        downSize = size;
        saveFilePath = savePath;
        tmpFileName = tempFileName;
        this.resume = resume;
    }

    public DownloaderTaskData(string[] urls, uint size, string savePath, string? tempFileName, bool resume) : this("", size, savePath, tempFileName, resume) =>
        downUrls = urls;

    /// <summary>How often the file has run out of retries.</summary>
    internal int Failures { get; set; }

    /// <summary>The task's node in the manager's queue; its List is null while the task is not queued.</summary>
    internal LinkedListNode<DownloaderTaskData>? QueueNode { get; set; }

    public static DownloaderTaskData Rent() => Cache.TryDequeue(out DownloaderTaskData? data) ? data : new DownloaderTaskData();

    /// <summary>Clears a task for <see cref="Rent"/>. Not for those of a <see cref="DownloaderManager"/>, whose callbacks may still use them.</summary>
    public static void Recycle(DownloaderTaskData? data)
    {
        if (data == null)
            return;
        data.userData = null;
        data.onLoadCallBack = data.onLoadCallBackEx = null;
        data.result = data.checkHash = data.resume = false;
        data.curDownSize = 0;
        data.errorCode = 0;
        Cache.Enqueue(data);
    }

    /// <summary>Stores the result, then invokes and clears both callbacks. Their exceptions are logged.</summary>
    public void SetLoadResult(bool res)
    {
        result = res;
        curDownSize = res ? downSize : 0;
        Callbacks.RunOnce(ref onLoadCallBack, (res, task: this), static (callback, end) => callback(end.res, end.task));
        Callbacks.RunOnce(ref onLoadCallBackEx, (res, task: this), static (callback, end) => callback(end.res, end.task));
    }
}
