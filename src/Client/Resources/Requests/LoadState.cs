namespace varn;

/// <summary>How far a request is. One that failed is loaded, too, and carries an error.</summary>
public enum LoadState
{
    Init = 0,
    Loading = 1,
    Loaded = 2,
    /// <summary>To be copied out of the application's package.</summary>
    Unpack = 3,
    Download = 4,
    /// <summary>Waits for its download.</summary>
    CheckDownload = 5,
    SingleFileUnzip = 6,
    Unload = 7,
}
