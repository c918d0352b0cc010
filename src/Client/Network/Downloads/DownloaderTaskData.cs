namespace QUON.Downloader;

/// <summary>One file to be downloaded.</summary>
public class DownloaderTaskData
{
    public DownloaderTaskData() { }

    public DownloaderTaskData(string url, uint size, string savePath, string tempFileName, bool resume) { }

    public DownloaderTaskData(string[] urls, uint size, string savePath, string tempFileName, bool resume) { }

    public string downUrl = "", saveFilePath = "";
    public uint downSize;
    public uint curDownSize;
    public bool result;
    public int errorCode;
    public object? userData;
    public Action<bool, DownloaderTaskData>? onLoadCallBack;
    public Action<bool, DownloaderTaskData>? onLoadCallBackEx;

    public void SetLoadResult(bool res) { }
}
