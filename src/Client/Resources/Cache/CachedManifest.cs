namespace BrennAsset;

/// <summary>A manifest's file in the cache, with its digest beside it: one in which a letter has changed would ask the servers for files that never were.</summary>
internal sealed class CachedManifest(string packageName, string packageVersion)
{
    private readonly string hashPath = PersistentHelper.GetCachePackageHashFilePath(packageName, packageVersion);

    public string Path { get; } = PersistentHelper.GetCacheManifestFilePath(packageName, packageVersion);

    /// <summary>Null when the file is not as it was when it was first used.</summary>
    public byte[]? Read()
    {
        byte[] data = File.ReadAllBytes(Path);
        string known = FileUtility.ReadAllText(hashPath);
        return known.Length == 0 || known == HashUtility.BytesMD5(data) ? data : null;
    }

    /// <summary>Notes how the file is, the first time that it is used.</summary>
    public void Approve(byte[] data)
    {
        if (FileUtility.ReadAllText(hashPath).Length > 0)
            return;
        try
        {
            FileUtility.CreateFile(hashPath, HashUtility.BytesMD5(data));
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
