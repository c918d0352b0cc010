namespace BrennAsset;

/// <summary>Reads a manifest file synchronously.</summary>
public static class DeserializeManifest
{
    /// <summary>Returns null if the file is missing or invalid. The reason is logged, except for a missing file or a wrong magic number.</summary>
    public static PackageManifest? Deserialize(string path)
    {
        try
        {
            return FileUtility.ReadAllBytes(path) is { } data ? Read(new ManifestReader(data)) : null;
        }
        catch (Exception e)
        {
            BrennLogger.Error(e.Message);
            return null;
        }
    }

    private static PackageManifest? Read(ManifestReader reader)
    {
        if (!reader.ReadSign())
            return null;
        if (reader.ReadVersion(out string version) is { Length: > 0 } error)
        {
            BrennLogger.Error(error);
            return null;
        }

        PackageManifest manifest = reader.ReadHeader(version);
        for (int left = reader.ReadAssetCount(manifest); left > 0; left--)
            reader.ReadAsset(manifest);
        for (int left = reader.ReadBundleCount(manifest); left > 0; left--)
            manifest.Add(reader.ReadBundle());
        manifest.BindWavroAssets();
        return manifest;
    }
}
