namespace varn;

/// <summary>The state of a request. A failed request is <see cref="Loaded"/> too, with its error set.</summary>
public enum LoadState
{
    Init = 0,
    Loading = 1,
    Loaded = 2,
    /// <summary>The built-in file has to be copied into the cache.</summary>
    Unpack = 3,
    Download = 4,
    /// <summary>The download has been requested and has not finished.</summary>
    CheckDownload = 5,
    SingleFileUnzip = 6,
    Unload = 7,
}
