/*
 * Builds the paths of the sandbox, which all start from PathHelper.MakePersistentLoadPath, and
 * deletes its folders. The bundle and raw-file folders of a package come from FolderOf, which
 * remembers them per package until App.Ended clears both dictionaries. Paths of manifest, hash and
 * version files go through ManifestFile, which throws on a bad name before a path is built, so
 * their callers must expect an ArgumentException.
 */
using System.Text;
using Engine.Application;

namespace BrennAsset;

/// <summary>The folders and files of the sandbox.</summary>
public static class PersistentHelper
{
    public const string CacheFolderName = "CacheFiles";
    public const string CachedBundleFileFolder = "BundleFiles";
    public const string CachedRawFileFolder = "RawFiles";
    public const string ManifestFolderName = "ManifestFiles";
    public const string AppFootPrintFileName = "ApplicationFootPrint.bytes";

    /// <summary>
    /// Keyed by the package name alone, so each kind of folder needs its own dictionary: one
    /// package has a different path in each.
    /// </summary>
    private static readonly Dictionary<string, string> _cachedBundleFileFolder = new(100);
    private static readonly Dictionary<string, string> _cachedRawFileFolder = new(100);

    /// <summary>
    /// The paths are dropped when the application ends, so a later run in the same process asks
    /// PathHelper again.
    /// </summary>
    static PersistentHelper() => App.Ended += static () =>
    {
        _cachedBundleFileFolder.Clear();
        _cachedRawFileFolder.Clear();
    };

    public static void DeleteSandbox() => FileUtility.DeleteDirectory(PathHelper.MakePersistentLoadPath(""));

    public static void DeleteCacheFolder() => FileUtility.DeleteDirectory(PathHelper.MakePersistentLoadPath(CacheFolderName));

    public static void DeleteManifestFolder() => FileUtility.DeleteDirectory(PathHelper.MakePersistentLoadPath(ManifestFolderName));

    public static string GetCachedBundleFileFolderPath(string packageName) => FolderOf(_cachedBundleFileFolder, packageName, CachedBundleFileFolder);

    public static string GetCachedRawFileFolderPath(string packageName) => FolderOf(_cachedRawFileFolder, packageName, CachedRawFileFolder);

    public static string GetAppFootPrintFilePath() => PathHelper.MakePersistentLoadPath(AppFootPrintFileName);

    public static string GetMainfestFileDirectory() => PathHelper.MakePersistentLoadPath(ManifestFolderName);

    public static string GetCacheManifestFilePath(string packageName, string packageVersion) =>
        ManifestFile(BrennAssetSettingsData.GetManifestBinaryFileName(packageName, packageVersion));

    public static string GetCacheManifestFileZipPath(string packageName, string packageVersion) =>
        ManifestFile(BrennAssetSettingsData.GetManifestBinaryZipFileName(packageName, packageVersion));

    public static string GetCachePackageHashFilePath(string packageName, string packageVersion) =>
        ManifestFile(BrennAssetSettingsData.GetPackageHashFileName(packageName, packageVersion));

    public static string GetCachePackageVersionFilePath(string packageName) => ManifestFile(BrennAssetSettingsData.GetPackageVersionFileName(packageName));

    /// <summary>
    /// The file name depends on the package only, so a package has one version file, whatever
    /// version is saved. The text is stored as bare UTF-8 bytes.
    /// </summary>
    public static void SaveCachePackageVersionFile(string packageName, string version) =>
        FileUtility.CreateFile(GetCachePackageVersionFilePath(packageName), Encoding.UTF8.GetBytes(version));

    private static string FolderOf(Dictionary<string, string> folders, string packageName, string folder)
    {
        // For the package "Main" and the folder "BundleFiles" the path is the sandbox's CacheFiles
        // folder followed by "/Main/BundleFiles". It is built at the first request and then
        // reused. A null package name throws here.
        if (!folders.TryGetValue(packageName, out string? path))
            folders.Add(packageName, path = $"{PathHelper.MakePersistentLoadPath(CacheFolderName)}/{packageName}/{folder}");
        return path;
    }

    /// <summary>Validates the name first: it contains a version from a server, and a slash in that would escape the folder.</summary>
    private static string ManifestFile(string fileName) => PathHelper.IsFileName(fileName)
        ? PathHelper.MakePersistentLoadPath($"{ManifestFolderName}/{fileName}")
        : throw new ArgumentException($"\"{fileName}\" is not a valid manifest file name.");
}
