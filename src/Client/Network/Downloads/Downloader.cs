namespace QUON.Downloader;

/// <summary>A worker that downloads one file at a time.</summary>
public class Downloader : IDisposable
{
    public enum DownloadState
    {
        None = 0,
        Ready = 1,
        Ing = 2,
        Success = 3,
        DataProcessingError = 4,
    }

    public DownloadState state { get; set; }

    public DownloaderTaskData? m_TaskData { get; private set; }

    public void Download(DownloaderTaskData data) => m_TaskData = data;

    public void Update() { }

    public bool IsNeedReTry() => false;

    public void ReTry() { }

    public void Dispose() { }
}
