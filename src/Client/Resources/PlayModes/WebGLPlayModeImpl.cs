/*
 * Resolves each bundle to LoadFromWebGL, without asking the cache or a server. InitializeAsync
 * starts the operation that prepares the package, and an update succeeds at once.
 */
namespace BrennAsset;

/// <summary>Loads all content from the built-in files, by web request.</summary>
public sealed class WebGLPlayModeImpl : PlayModeImpl
{
    public AsyncOperationBase InitializeAsync(string packageName, bool locationToLower, IQueryServices? queryServices)
    {
        // Set before the operation starts, because assigning ActiveManifest reads it.
        _locationToLower = locationToLower;
        return Start(new WebGLPlayModeInitializationOperation(this, packageName));
    }

    public override AsyncOperationBase UpdatePackageManifestAsync(string packageVersion, int timeout) =>
        Start(new OfflinePlayModeUpdatePackageManifestOperation());

    protected override BundleInfo CreateBundleInfo(PackageBundle? bundle, AssetInfo? assetInfo) =>
        bundle != null ? new BundleInfo(bundle, BundleInfo.ELoadMode.LoadFromWebGL) : throw Unreachable();
}
