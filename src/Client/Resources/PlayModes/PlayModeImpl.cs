/*
 * Holds the manifests of a package and answers which bundle an asset needs and where that is
 * loaded from. A derived class sets _locationToLower, then starts an operation that assigns
 * ActiveManifest; lookups that need the manifest throw until then. The lookups find the bundle in
 * the manifest and leave the choice of source to the derived CreateBundleInfo. Download lists are
 * empty unless a derived class overrides them.
 */
namespace BrennAsset;

/// <summary>Base of the play modes: holds the manifests and resolves assets to their bundles.</summary>
public abstract class PlayModeImpl : IManifestServices, IBundleServices
{
    /// <summary>
    /// Read whenever ActiveManifest is assigned. A later change doesn't remap a manifest that is
    /// already active.
    /// </summary>
    protected bool _locationToLower;

    private PackageManifest? activeManifest;

    public PackageManifest? ActiveManifest
    {
        get => activeManifest;
        set
        {
            // The mapping comes before the assignment, so if it throws, the previous manifest
            // stays active. Null skips it and leaves the package without a manifest.
            value?.InitAssetPathMapping(_locationToLower);
            activeManifest = value;
        }
    }

    public PackageManifest? BuildinManifest { get; set; }

    internal bool LocationToLower => _locationToLower;

    private PackageManifest Manifest => activeManifest ?? throw new InvalidOperationException("The package has no manifest.");

    public abstract AsyncOperationBase UpdatePackageManifestAsync(string packageVersion, int timeout);

    public virtual List<BundleInfo> GetDownloadListByTags(IReadOnlyList<string>? tags) => [];

    public virtual List<BundleInfo> GetDownloadListByFilterTags(IReadOnlyList<string>? filterTags, ref uint hasLoadedCnt,
        ref long hasLoadedSize, bool needFilter)
    {
        (hasLoadedCnt, hasLoadedSize) = (0, 0);
        return [];
    }

    public virtual List<BundleInfo> GetDownloadListByTagsAndFilterTags(IReadOnlyList<string>? tags, IReadOnlyList<string>? filterTags, bool needFilter) => [];

    public BundleInfo GetBundleInfo(AssetInfo assetInfo)
    {
        ThrowIfInvalid(assetInfo);
        return CreateBundleInfo(Manifest.GetMainPackageBundle(assetInfo.AssetPath), assetInfo);
    }

    public BundleInfo[] GetAllDependBundleInfos(AssetInfo assetInfo)
    {
        ThrowIfInvalid(assetInfo);
        PackageBundle[] bundles = Manifest.GetAllDependencies(assetInfo.AssetPath);
        return bundles.Length == 0 ? [] : Array.ConvertAll(bundles, bundle => CreateBundleInfo(bundle, assetInfo));
    }

    /// <summary>
    /// A null or empty name and an unknown bundle give null, but a real name without an active
    /// manifest throws.
    /// </summary>
    public virtual BundleInfo? GetBundleInfoByBundleName(string bundleName) =>
        string.IsNullOrEmpty(bundleName) || Manifest.GetPackageBundleByBundleName(bundleName) is not { } bundle ? null : CreateBundleInfo(bundle, null);

    public string GetBundleName(int bundleID) => Manifest.GetBundleName(bundleID);

    /// <summary>
    /// Lets a caller test for a manifest first, instead of running into the exception of Manifest.
    /// </summary>
    public bool IsServicesValid() => activeManifest != null;

    /// <summary>Decides where a bundle is loaded from. <paramref name="assetInfo"/> is null when the whole bundle was requested.</summary>
    protected abstract BundleInfo CreateBundleInfo(PackageBundle bundle, AssetInfo? assetInfo);

    protected static bool IsCachedPackageBundle(PackageBundle bundle) => CacheSystem.HasFullFile(bundle);

    /// <summary>
    /// Generic so that the caller gets the operation back in its own type.
    /// </summary>
    protected static T Start<T>(T operation) where T : AsyncOperationBase
    {
        OperationSystem.StartOperation(operation);
        return operation;
    }

    /// <summary>
    /// Returns the exception instead of throwing it, so that callers can write throw themselves,
    /// also inside an expression.
    /// </summary>
    protected static InvalidOperationException Unreachable() => new("Should never get here !");

    private static void ThrowIfInvalid(AssetInfo assetInfo)
    {
        if (assetInfo.IsInvalid)
            throw Unreachable();
    }
}
