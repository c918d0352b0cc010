/*
 * Serves assets from their own paths in the project. InitializeAsync starts the operation that
 * loads the simulate manifest and makes it the active one; from then on the base class finds an
 * asset's bundle, and CreateBundleInfo turns the pair into a LoadFromEditor entry.
 */
namespace BrennAsset;

/// <summary>Takes content straight from the project's folder.</summary>
public sealed class EditorSimulateModeImpl : PlayModeImpl
{
    public AsyncOperationBase InitializeAsync(bool locationToLower, string simulateManifestFilePath)
    {
        // Must be set before the operation starts, because the setter of ActiveManifest reads it.
        _locationToLower = locationToLower;
        return Start(new EditorSimulateModeInitializationOperation(this, simulateManifestFilePath));
    }

    public override AsyncOperationBase UpdatePackageManifestAsync(string packageVersion, int timeout) =>
        Start(new EditorPlayModeUpdatePackageManifestOperation());

    /// <summary>
    /// CreateBundleInfo needs an asset for its path, and a bundle name alone gives none.
    /// </summary>
    public override BundleInfo? GetBundleInfoByBundleName(string bundleName) => null;

    protected override BundleInfo CreateBundleInfo(PackageBundle? bundle, AssetInfo? assetInfo)
    {
        if (bundle == null || assetInfo == null)
            throw Unreachable();
        string path = bundle.IsRawFile ? BrennAssetDefine.GetEditorBinaryFilePath(assetInfo.AssetPath) : assetInfo.AssetPath;
        return new BundleInfo(bundle, BundleInfo.ELoadMode.LoadFromEditor, path);
    }
}
