namespace QUON.Downloader;

/// <summary>One attempt to download a file.</summary>
public class HttpDownloadTaskData
{
    public string downUrl = "";
    /// <summary>The expected size; 0 when it isn't known.</summary>
    public long downSize;
    public string? downHash;
    public bool checkHash;
    public string downFilePath = "";
    /// <summary>Whether a partial file is continued.</summary>
    public bool resume;
}
