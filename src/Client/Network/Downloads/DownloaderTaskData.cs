using Engine.Application;

namespace QUON.Downloader;

/// <summary>One file to be downloaded. Those of a <see cref="DownloaderManager"/> go back to the pool at the end of its run.</summary>
public class DownloaderTaskData
{
    private static readonly Queue<DownloaderTaskData> Cache = new();

    /// <summary>The address, when there is only one.</summary>
    public string downUrl = "";
    /// <summary>The addresses that are tried in turn.</summary>
    public string[]? downUrls;
    /// <summary>Names the file that is written before the download is complete; without it that is the final one.</summary>
    public string? tmpFileName;
    public string saveFilePath = "";
    /// <summary>The file that the worker writes.</summary>
    public string? downFilePath;
    /// <summary>The expected size; 0 when it isn't known.</summary>
    public uint downSize;
    /// <summary>The expected MD5 in lower-case hexadecimal digits.</summary>
    public string? downHash;
    public bool checkHash;
    /// <summary>Whether the worker begins with all its retries.</summary>
    public bool reSetRef = true;
    /// <summary>Whether a partial file is continued.</summary>
    public bool resume;
    public object? userData;
    /// <summary>Told the result, once.</summary>
    public Action<bool, DownloaderTaskData>? onLoadCallBack;
    /// <summary>Told the result, once.</summary>
    public Action<bool, DownloaderTaskData>? onLoadCallBackEx;
    public bool result;
    public uint curDownSize;
    /// <summary>How the worker's last attempt ended, see <see cref="DownloadErrorCodeDefine"/>.</summary>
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

    /// <summary>Its place among those that wait for a worker.</summary>
    internal LinkedListNode<DownloaderTaskData>? Waiting { get; set; }

    public static DownloaderTaskData Rent() => Cache.TryDequeue(out DownloaderTaskData? data) ? data : new DownloaderTaskData();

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

    /// <summary>Keeps the result and tells it to both callbacks, which then are done.</summary>
    public void SetLoadResult(bool res)
    {
        result = res;
        curDownSize = res ? downSize : 0;
        Tell(ref onLoadCallBack);
        Tell(ref onLoadCallBackEx);
    }

    private void Tell(ref Action<bool, DownloaderTaskData>? callBack)
    {
        // Cleared first: what it registers anew is for the next result.
        Action<bool, DownloaderTaskData>? told = callBack;
        callBack = null;
        try
        {
            told?.Invoke(result, this);
        }
        catch (Exception e)
        {
            Log.Exception(e);
        }
    }
}
