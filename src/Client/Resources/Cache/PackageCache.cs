namespace BrennAsset;

/// <summary>The cached files of one package, by file hash.</summary>
public sealed class PackageCache(string packageName)
{
    internal readonly Dictionary<string, RecordWrapper> _wrappers = [];

    public string PackageName { get; } = packageName;

    public sealed class RecordWrapper(string dataFilePath, string dataFileCRC, long dataFileSize)
    {
        public string DataFilePath { get; } = dataFilePath;

        public string DataFileCRC { get; } = dataFileCRC;

        public long DataFileSize { get; } = dataFileSize;
    }
}
