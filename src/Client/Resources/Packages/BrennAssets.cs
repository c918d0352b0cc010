/*
 * Keeps the asset packages in one list and drives them from a per-frame call. Initialize comes
 * first: creating or looking up a package throws before it, and Update does nothing. Update
 * advances the queued operations, then each package's own loading. One package can be set as the
 * default, and the download queries go to it, returning null while there is none. The end of the
 * application clears this state, after which Initialize can run again.
 */
using Engine.Application;

namespace BrennAsset;

/// <summary>The registry of all asset packages, and their per-frame update.</summary>
public static class BrennAssets
{
    private static readonly List<ResourcePackage> _packages = [];
    private static bool isInitialize;
    private static ResourcePackage? defaultPackage;

    /// <summary>
    /// Only drops the references; the packages are not destroyed or unloaded here.
    /// </summary>
    static BrennAssets() => App.Ended += static () =>
    {
        isInitialize = false;
        _packages.Clear();
        defaultPackage = null;
    };

    public static void Initialize(ILogger? logger = null)
    {
        // A second call throws until the end of the application has reset the flag.
        if (isInitialize)
            throw new InvalidOperationException("BrennAssets is initialized !");
        BrennLogger.Logger = logger;
        isInitialize = true;
        // Starts the clock that the time slice is measured with; without it, IsBusy stays false
        // and no budget applies.
        OperationSystem.Initialize();
    }

    public static void Update()
    {
        if (!isInitialize)
            return;
        OperationSystem.Update();
        // Indexing instead of foreach lets a callback create a package during the loop: the list
        // may grow, and the new package is updated in the same frame.
        for (int i = 0; i < _packages.Count; i++)
            _packages[i].UpdatePackage();
    }

    public static ResourcePackage CreatePackage(string packageName)
    {
        // The lookup also rejects a null or empty name and a missing Initialize, so names in the
        // list are unique and never empty.
        if (TryGetPackage(packageName) != null)
            throw new InvalidOperationException($"Package {packageName} already existed !");
        var package = new ResourcePackage(packageName);
        _packages.Add(package);
        return package;
    }

    /// <summary>
    /// Unlike TryGetPackage, returns false for a null or empty name instead of throwing.
    /// </summary>
    public static bool HasPackage(string packageName)
    {
        ThrowIfNotInitialized();
        return Find(packageName) != null;
    }

    public static ResourcePackage? TryGetPackage(string packageName)
    {
        ThrowIfNotInitialized();
        return string.IsNullOrEmpty(packageName) ? throw new ArgumentException("Package name is null or empty !") : Find(packageName);
    }

    /// <summary>
    /// An unknown name is logged and gives null, but an empty one still throws.
    /// </summary>
    public static ResourcePackage? GetPackage(string packageName)
    {
        ResourcePackage? package = TryGetPackage(packageName);
        if (package == null)
            BrennLogger.Error($"Not found assets package : {packageName}");
        return package;
    }

    public static void SetDefaultPackage(ResourcePackage package) => defaultPackage = package;

    public static ResourcePackage? GetDefaultPackage() => defaultPackage;

    public static void DebugCheckDefaultPackageValid()
    {
        if (defaultPackage == null)
            throw new InvalidOperationException("Default package is null. Please use SetDefaultPackage !");
    }

    public static void SetCacheSystemCachedFileVerifyLevel(EVerifyLevel verifyLevel) => CacheSystem.InitVerifyLevel = verifyLevel;

    public static string GetSandboxRoot() => PathHelper.GetPersistentRootPath();

    public static void ClearSandbox() => PersistentHelper.DeleteSandbox();

    /// <summary>The default package's missing bundles that have one of the tags; null without a default package.</summary>
    public static List<BundleInfo>? GetDownloadListByTags(IReadOnlyList<string>? tags) => defaultPackage?.GetDownloadListByTags(tags);

    /// <summary>
    /// Without a default package the result is null and both ref values stay as they were.
    /// </summary>
    public static List<BundleInfo>? GetDownloadListByFilterTags(IReadOnlyList<string>? filterTags, ref uint hasLoadedCnt,
        ref long hasLoadedSize, bool needFilter) =>
        defaultPackage?.GetDownloadListByFilterTags(filterTags, ref hasLoadedCnt, ref hasLoadedSize, needFilter);

    /// <summary>
    /// An explicitly given package takes precedence over the default one.
    /// </summary>
    public static List<BundleInfo>? GetDownloadListByTagsAndFilterTags(IReadOnlyList<string>? tags, IReadOnlyList<string>? filterTags, bool needFilter,
        ResourcePackage? package = null) => (package ?? defaultPackage)?.GetDownloadListByTagsAndFilterTags(tags, filterTags, needFilter);

    private static ResourcePackage? Find(string packageName) => _packages.Find(package => package.PackageName == packageName);

    private static void ThrowIfNotInitialized()
    {
        if (!isInitialize)
            throw new InvalidOperationException("BrennAssets not initialize !");
    }
}
