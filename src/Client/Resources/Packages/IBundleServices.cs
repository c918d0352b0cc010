namespace BrennAsset;

/// <summary>Tells where the bundles of a package are.</summary>
public interface IBundleServices
{
    /// <summary>The bundle that holds an asset.</summary>
    BundleInfo GetBundleInfo(AssetInfo assetInfo);

    /// <summary>The other bundles that an asset needs.</summary>
    BundleInfo[] GetAllDependBundleInfos(AssetInfo assetInfo);

    BundleInfo? GetBundleInfoByBundleName(string bundleName);

    string GetBundleName(int bundleID);

    bool IsServicesValid();
}
