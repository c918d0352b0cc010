namespace BrennAsset;

/// <summary>A manifest's file in the cache, with its digest beside it: one in which a letter has changed would ask the servers for files that never were.</summary>
internal sealed class CachedManifest(string packageName, string packageVersion)
{
    private const long MaxLength = 128 << 20;

    private readonly string hashPath = PersistentHelper.GetCachePackageHashFilePath(packageName, packageVersion);

    public string Path { get; } = PersistentHelper.GetCacheManifestFilePath(packageName, packageVersion);

    /// <summary>True if the file is there but nothing proves that it is the one that was downloaded.</summary>
    public bool LacksHash => File.Exists(Path) && FileUtility.ReadAllText(hashPath).Length == 0;

    /// <summary>Null if the file has changed since it was downloaded.</summary>
    public byte[]? Read()
    {
        byte[] data = File.ReadAllBytes(Path);
        string known = FileUtility.ReadAllText(hashPath);
        return known.Length == 0 || known == HashUtility.BytesMD5(data) ? data : null;
    }

    /// <summary>Replaces the file by its entry in a downloaded archive and stores its hash. Other entries are ignored: they could pose as another package's manifest.</summary>
    public void ExtractFrom(string zipPath)
    {
        ZipFiles.ExtractOne(zipPath, Path, MaxLength);
        File.Delete(hashPath);
        try
        {
            FileUtility.CreateFile(hashPath, HashUtility.FileMD5(Path));
        }
        catch (Exception e) when (e is IOException or UnauthorizedAccessException)
        {
            BrennLogger.Warning($"The manifest {Path} is used without a digest: {e.Message}");
        }
    }

    public void Delete()
    {
        File.Delete(Path);
        File.Delete(hashPath);
    }
}
