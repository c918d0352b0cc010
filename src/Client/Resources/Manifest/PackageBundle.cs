using varn;

namespace BrennAsset;

/// <summary>A bundle as the manifest lists it, with the paths of its file.</summary>
public sealed class PackageBundle
{
    public string BundleName = "";
    /// <summary>The MD5 hash of the file, which is also its key and name in the cache.</summary>
    public string FileHash = "";
    public string FileCRC = "";
    public long FileSize;
    /// <summary>True for a file that is delivered as it is, not packed as a bundle of assets.</summary>
    public bool IsRawFile;
    public EBundleLoadMethod LoadMethod;
    public string[] Tags = [];
    /// <summary>The IDs of the bundles that depend on this one.</summary>
    public int[] ReferenceIDs = [];
    public PackageAsset? wavroAsset;

    private int nameStyle;
    private List<string>? referenceBundleNames;

    public string PackageName { get; private set; } = "";

    public string FileExtension => field ??= PackageName.Length > 0 ? Path.GetExtension(BundleName) : throw Incomplete();

    /// <summary>The file's name on the server and among the built-in files.</summary>
    public string FileName => field ??= ManifestTools.GetRemoteBundleFileName(nameStyle, BundleName, FileExtension, FileHash);

    public string CacheGUID => FileHash;

    public string CachedDataFilePath => field ??= IsRawFile ? RawFileFolder + FileHash + FileExtension
        : $"{PersistentHelper.GetCachedBundleFileFolderPath(PackageName)}/{FileHash[..2]}/{FileHash}";

    public string TempDataFilePath => field ??= CachedDataFilePath + ".temp";

    /// <summary>The folder into which a zipped raw file is unpacked; null for a bundle of assets.</summary>
    public string? CachedDataUnZipFilePath => field ??= IsRawFile ? RawFileFolder : null;

    /// <summary>The path of the built-in copy, if the application ships one.</summary>
    public string StreamingFilePath => field ??= PathHelper.MakeStreamingLoadPath($"{PackageName}/{FileName}");

    private string RawFileFolder => $"{PersistentHelper.GetCachedRawFileFolderPath(PackageName)}/{FileHash[..2]}/";

    public bool HasTag(string tag) => Array.IndexOf(Tags, tag) >= 0;

    public bool HasTag(IReadOnlyList<string>? tags)
    {
        if (tags == null || Tags.Length == 0)
            return false;
        for (int i = 0; i < tags.Count; i++)
        {
            if (HasTag(tags[i]))
                return true;
        }

        return false;
    }

    public bool HasAnyTags() => Tags.Length > 0;

    public bool Equals(PackageBundle? otherBundle) => otherBundle != null && FileHash == otherBundle.FileHash;

    public override bool Equals(object? obj) => Equals(obj as PackageBundle);

    public override int GetHashCode() => FileHash.GetHashCode(StringComparison.Ordinal);

    /// <summary>The names of the bundles that depend on this one; null if none does. Cached by the first call.</summary>
    public List<string>? GetParentBundleNames(VarnSystemImpl system)
    {
        if (referenceBundleNames != null || ReferenceIDs.Length == 0)
            return referenceBundleNames;
        var names = new List<string>(ReferenceIDs.Length);
        foreach (int id in ReferenceIDs)
            names.Add(system.BundleServices.GetBundleName(id));
        return referenceBundleNames = names;
    }

    /// <summary>Makes the file name and the paths available. Throws for names that could escape the cache folder, or an unknown name style.</summary>
    internal void ParseBundle(string packageName, int nameStyle)
    {
        if (FileHash.Length < 2 || !PathHelper.IsFileName(FileHash) || !PathHelper.IsFileName(packageName)
            || Path.GetExtension(BundleName.AsSpan()).Contains('\\'))
            throw new InvalidDataException($"The bundle \"{BundleName}\" with the hash \"{FileHash}\" has an invalid file name.");
        ManifestTools.CheckNameStyle(nameStyle);
        PackageName = packageName;
        this.nameStyle = nameStyle;
    }

    private static InvalidOperationException Incomplete() => new("Should never get here !");
}
