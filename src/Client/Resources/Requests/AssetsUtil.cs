namespace varn;

/// <summary>Classifies paths by URL scheme and file extension.</summary>
public static class AssetsUtil
{
    public static bool IsWebUrl(string path) => IsBundleWebUrl(path) || path.StartsWith("jar:file://", StringComparison.Ordinal);

    public static bool IsBundleWebUrl(string url) =>
        url.StartsWith("http://", StringComparison.Ordinal) || url.StartsWith("https://", StringComparison.Ordinal)
        || url.StartsWith("file://", StringComparison.Ordinal) || url.StartsWith("ftp://", StringComparison.Ordinal);

    public static bool IsStageSupportVideo(string path) =>
        path.EndsWith(".mp4", StringComparison.Ordinal) || path.EndsWith(".mov", StringComparison.Ordinal)
        || path.EndsWith(".webm", StringComparison.Ordinal) || path.EndsWith(".wmv", StringComparison.Ordinal);
}
