namespace BrennAsset;

/// <summary>The result of verifying a cached file.</summary>
public enum EVerifyResult
{
    CacheNotFound = -6,
    InfoFileNotExisted = -5,
    DataFileNotExisted = -4,
    FileNotComplete = -3,
    FileOverflow = -2,
    FileCrcError = -1,
    Exception = 0,
    Succeed = 1,
}
