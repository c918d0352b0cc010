using Engine.Scene;

namespace QUON.Downloader;

/// <summary>Downloads many files.</summary>
public class DownloaderManager : IDisposable
{
    public Action? OnUpdateProgress;
    public Action<bool, int>? OnUpdateEnd;
    public Action<DownloaderTaskData>? OnLoadFileSuccess;
    public bool m_RetryRepeat;
    public bool m_RestartFlag, computeDownloadSpeed;
    public uint downloadSpeed => 0;

    public bool IsLoading => false;

    public static DownloaderManager Create(int threadCnt) => new();

    public void SetLimitSpeed(bool limitSpeed) { }

    public void SetOffset(uint offsetCount, long offsetSize) { }

    public DownloaderTaskData AddTaskData(string downUrl, string saveFilePath, string tmpFileName, uint size, string hash, bool checkHash, bool resume,
        Action<bool, DownloaderTaskData>? onLoadBack, object? userData, bool putFirst) => new();

    public DownloaderTaskData AddTaskData(string[] downUrls, string saveFilePath, string tmpFileName, uint size, string hash, bool checkHash, bool resume,
        Action<bool, DownloaderTaskData>? onLoadBack, object? userData, bool putFirst) => new();

    public void Ready() { }

    public void Start(StageBehaviour host) { }

    public void Stop(bool notify) { }

    public void Dispose() { }

    public DownloaderTaskData? GetDownTaskDataBySavePath(string savePath) => null;

    public void SetFirstDownload(DownloaderTaskData? taskData) { }

    public uint GetCurLoadCount() => 0;

    public uint GetTotalDownCount() => 0;

    public long GetShowDownSize() => 0;

    public long GetTotalDownSize() => 0;
}
