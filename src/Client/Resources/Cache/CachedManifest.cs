namespace BrennAsset;

/// <summary>A cached manifest and the hash file that detects damage to it. A damaged manifest would request files that no server has.</summary>
internal sealed class CachedManifest(string packageName, string packageVersion)
{
    private const long MaxLength = 128 << 20;

    private readonly string hashPath = PersistentHelper.GetCachePackageHashFilePath(packageName, packageVersion);

    public string Path { get; } = PersistentHelper.GetCacheManifestFilePath(packageName, packageVersion);

    /// <summary>True if the manifest exists but has no hash to verify it against.</summary>
    public bool LacksHash => File.Exists(Path) && FileUtility.ReadAllText(hashPath).Length == 0;

    /// <summary>The manifest's bytes; null if they don't match the stored hash.</summary>
    public byte[]? Read()
    {
        byte[] data = File.ReadAllBytes(Path);
        string known = FileUtility.ReadAllText(hashPath);
        return known.Length == 0 || known == HashUtility.BytesMD5(data) ? data : null;
    }

    /// <summary>
    /// Extracts the manifest from a downloaded archive and stores its hash. Other entries are ignored: they could pose as another package's manifest.
    /// </summary>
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
            BrennLogger.Warning($"The manifest {Path} is used without a hash file: {e.Message}");
        }
    }

    public void Delete()
    {
        File.Delete(Path);
        File.Delete(hashPath);
    }
}
