namespace BrennAsset;

/// <summary>Resolves assets to their bundles, and bundles to the place they are loaded from.</summary>
public interface IBundleServices
{
    /// <summary>The bundle that holds an asset.</summary>
    BundleInfo GetBundleInfo(AssetInfo assetInfo);

    /// <summary>The other bundles that an asset depends on.</summary>
    BundleInfo[] GetAllDependBundleInfos(AssetInfo assetInfo);

    BundleInfo? GetBundleInfoByBundleName(string bundleName);

    string GetBundleName(int bundleID);

    bool IsServicesValid();
}
