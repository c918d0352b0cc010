using Engine.Application;

namespace BrennAsset;

/// <summary>The index of the cached files, by package and file hash.</summary>
public static class CacheSystem
{
    private static readonly Dictionary<string, PackageCache> _cachedDic = new(1000);

    static CacheSystem() => App.Ended += static () =>
    {
        ClearAll();
        InitVerifyLevel = EVerifyLevel.Middle;
    };

    /// <summary>Stored for game code; it has no effect on loading.</summary>
    public static EVerifyLevel InitVerifyLevel { get; set; } = EVerifyLevel.Middle;

    public static bool IsCached(string packageName, string cacheGUID) =>
        _cachedDic.TryGetValue(packageName, out PackageCache? cache) && cache._wrappers.ContainsKey(cacheGUID);

    /// <summary>True if the bundle's file is cached at its full size. A truncated file is deleted, so that it is downloaded again.</summary>
    internal static bool HasFullFile(PackageBundle bundle)
    {
        if (!_cachedDic.TryGetValue(bundle.PackageName, out PackageCache? cache)
            || !cache._wrappers.TryGetValue(bundle.FileHash, out PackageCache.RecordWrapper? file))
            return false;
        if (file.DataFilePath == bundle.CachedDataFilePath ? file.DataFileSize == bundle.FileSize : HasOwnCopy(bundle, file))
            return true;
        Discard(bundle);
        return false;
    }

    /// <summary>Adds a file to the index. Throws if it is indexed already.</summary>
    public static void RecordFile(string packageName, string cacheGUID, PackageCache.RecordWrapper wrapper)
    {
        if (!_cachedDic.TryGetValue(packageName, out PackageCache? cache))
            _cachedDic.Add(packageName, cache = new PackageCache(packageName));
        if (!cache._wrappers.TryAdd(cacheGUID, wrapper))
            throw new InvalidOperationException("Should never get here !");
    }

    /// <summary>Removes a file from the index and deletes it.</summary>
    public static void DiscardFile(string packageName, string cacheGUID)
    {
        if (_cachedDic.TryGetValue(packageName, out PackageCache? cache) && cache._wrappers.Remove(cacheGUID, out PackageCache.RecordWrapper? wrapper))
        {
            Delete(wrapper.DataFilePath);
            // An archive and its unpacked file share one entry.
            string? folder = Path.GetDirectoryName(wrapper.DataFilePath);
            if (Directory.Exists(folder))
                Array.ForEach(Directory.GetFiles(folder, cacheGUID + "*"), Delete);
        }
    }

    /// <summary>Deletes the bundle's cached file unless its hash matches the manifest. True if the file is gone afterwards.</summary>
    internal static bool DiscardIfBroken(PackageBundle bundle)
    {
        string path = bundle.CachedDataFilePath;
        if (File.Exists(path) && HashUtility.FileMD5(path) == bundle.FileHash)
            return false;
        Discard(bundle);
        return !File.Exists(path);
    }

    /// <summary>Deletes the file indexed under the bundle's hash and the bundle's own file; for raw files the two may differ.</summary>
    internal static void Discard(PackageBundle bundle)
    {
        DiscardFile(bundle.PackageName, bundle.FileHash);
        Delete(bundle.CachedDataFilePath);
    }

    public static int GetCachedFilesCount(string packageName) => _cachedDic.TryGetValue(packageName, out PackageCache? cache) ? cache._wrappers.Count : 0;

    /// <summary>Clears the index without deleting any file.</summary>
    public static void ClearAll() => _cachedDic.Clear();

    /// <summary>The hashes of the cached files that the package's active manifest doesn't list.</summary>
    public static List<string> GetUnusedCacheGUIDs(ResourcePackage package) =>
        _cachedDic.TryGetValue(package.PackageName, out PackageCache? cache) ? [.. cache._wrappers.Keys.Where(key => !package.IsIncludeBundleFile(key))] : [];

    public static EVerifyResult VerifyingInternal(string filePath, long fileSize, string fileCRC, EVerifyLevel verifyLevel)
    {
        try
        {
            if (!File.Exists(filePath))
                return EVerifyResult.DataFileNotExisted;
            long size = FileUtility.GetFileSize(filePath);
            if (size != fileSize)
                return size < fileSize ? EVerifyResult.FileNotComplete : EVerifyResult.FileOverflow;
            return verifyLevel != EVerifyLevel.High || HashUtility.FileCRC32(filePath) == fileCRC ? EVerifyResult.Succeed : EVerifyResult.FileCrcError;
        }
        catch (Exception e)
        {
            BrennLogger.Exception(e);
            return EVerifyResult.Exception;
        }
    }

    /// <summary>
    /// True if the bundle's own path holds a file of the right size. The index has one entry per hash, which may be an unpacked archive
    /// or the same bytes under another extension; in that case they are copied.
    /// </summary>
    private static bool HasOwnCopy(PackageBundle bundle, PackageCache.RecordWrapper indexed)
    {
        string path = bundle.CachedDataFilePath;
        if (!File.Exists(path) && !indexed.DataFilePath.EndsWith(BrennAssetDefine.UnzipFileSuffix, StringComparison.Ordinal))
            FileUtility.SafeCopyFile(indexed.DataFilePath, path);
        return new FileInfo(path) is { Exists: true } file && file.Length == bundle.FileSize;
    }

    /// <summary>Deletes a file if possible; a failure is only logged.</summary>
    internal static void Delete(string path)
    {
        try
        {
            if (!File.Exists(path))
                return;
            // Windows keeps the name of a deleted file in use while a bundle has it open.
            string renamed = $"{path}.{Guid.NewGuid():N}";
            File.Move(path, renamed);
            File.Delete(renamed);
        }
        catch (Exception e)
        {
            BrennLogger.Error($"Failed to delete cache file ! {e.Message}");
        }
    }
}
