namespace QUON.Downloader;

/// <summary>The parameters of one download attempt.</summary>
public class HttpDownloadTaskData
{
    public string downUrl = "";
    /// <summary>The expected size in bytes; 0 when unknown.</summary>
    public long downSize;
    public string? downHash;
    public bool checkHash;
    public string downFilePath = "";
    /// <summary>Whether to continue a partial file.</summary>
    public bool resume;
}
