/*
 * Resolves bundles without any server. InitializeAsync starts the operation that loads the
 * built-in manifest, and CreateBundleInfo then takes a bundle from the cache or else from the
 * built-in files.
 */
namespace BrennAsset;

/// <summary>Loads content from the cache and the built-in files only.</summary>
public sealed class OfflinePlayModeImpl : PlayModeImpl
{
    private IQueryServices? queryServices;

    public AsyncOperationBase InitializeAsync(string packageName, bool locationToLower, IQueryServices? queryServices)
    {
        (_locationToLower, this.queryServices) = (locationToLower, queryServices);
        return Start(new OfflinePlayModeInitializationOperation(this, packageName));
    }

    public override AsyncOperationBase UpdatePackageManifestAsync(string packageVersion, int timeout) =>
        Start(new OfflinePlayModeUpdatePackageManifestOperation());

    protected override BundleInfo CreateBundleInfo(PackageBundle? bundle, AssetInfo? assetInfo)
    {
        // The cached copy wins over the built-in one. A bundle found in neither place throws, as
        // there is nowhere to download it from.
        if (bundle != null && IsCachedPackageBundle(bundle))
            return new BundleInfo(bundle, BundleInfo.ELoadMode.LoadFromCache);
        // Without a query service the comparison with true is false, so no bundle counts as built
        // in.
        if (bundle != null && queryServices?.QueryStreamingAssets(bundle.FileName, bundle.PackageName) == true)
            return new BundleInfo(bundle, BundleInfo.ELoadMode.LoadFromStreaming);
        throw Unreachable();
    }
}
