namespace BrennAsset;

/// <summary>The assets and bundles that a run of the game used.</summary>
public class MiniResRecordData
{
    public List<string> assetPaths = [];
    public List<string> bundlePaths = [];

    /// <summary>Adds an asset and all its bundles. False if the asset was recorded before.</summary>
    internal bool Add(IBundleServices bundleServices, AssetInfo assetInfo)
    {
        if (!AddNew(assetPaths, assetInfo.AssetPath))
            return false;
        AddNew(bundlePaths, bundleServices.GetBundleInfo(assetInfo).Bundle.BundleName);
        foreach (BundleInfo needed in bundleServices.GetAllDependBundleInfos(assetInfo))
            AddNew(bundlePaths, needed.Bundle.BundleName);
        return true;
    }

    internal bool Add(string bundleName) => AddNew(bundlePaths, bundleName);

    private static bool AddNew(List<string> paths, string path)
    {
        if (paths.Contains(path))
            return false;
        paths.Add(path);
        return true;
    }
}
