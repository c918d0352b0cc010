using BrennAsset;

namespace Builder;

/// <summary>Creates a package's manifest from its bundle plan and the built files.</summary>
internal static class ManifestMaker
{
    public static PackageManifest Make(string package, BundlePlan plan, BuiltFile[] files, int nameStyle)
    {
        var manifest = new PackageManifest
        {
            EnableAddressable = true,
            OutputNameStyle = nameStyle,
            PackageName = package,
        };
        var numbers = new Dictionary<PlannedBundle, int>();
        var byHash = new Dictionary<string, int>();
        for (int i = 0; i < files.Length; i++)
        {
            PlannedBundle bundle = plan.Bundles[i];
            // The client identifies a file by its hash, so identical files share one bundle record.
            if (byHash.TryAdd(files[i].Hash, manifest.BundleList.Count))
                manifest.BundleList.Add(Describe(bundle, files[i]));
            numbers.Add(bundle, byHash[files[i].Hash]);
            PackageBundle shared = manifest.BundleList[numbers[bundle]];
            shared.Tags = [.. shared.Tags.Union(bundle.Tags)];
        }

        foreach (PlannedBundle bundle in plan.Bundles)
        {
            PackageBundle record = manifest.BundleList[numbers[bundle]];
            record.ReferenceIDs = [.. record.ReferenceIDs.Union(plan.Bundles.Where(other => other.Needs.Contains(bundle)).Select(other => numbers[other]))];
        }

        foreach (PlannedAsset asset in plan.Assets)
        {
            manifest.AssetList.Add(new PackageAsset
            {
                Address = asset.Address,
                AssetPath = asset.File.Path,
                AssetTags = asset.File.Path.StartsWith(PackageAsset.WAVRO_TAR_PATH, StringComparison.Ordinal) ? [BrennAssetDefine.WavroTag] : [],
                BundleID = numbers[asset.Bundle],
                DependIDs = [.. asset.Needs.Select(bundle => numbers[bundle])],
            });
        }

        return manifest;
    }

    private static PackageBundle Describe(PlannedBundle bundle, BuiltFile file) => new()
    {
        BundleName = bundle.Name,
        FileHash = file.Hash,
        FileCRC = file.Crc,
        FileSize = file.Size,
        IsRawFile = bundle.IsRaw,
        LoadMethod = bundle.IsZipped ? EBundleLoadMethod.LoadFromZipFile : bundle.IsRaw ? EBundleLoadMethod.Normal : EBundleLoadMethod.LoadFromFileOffset,
        Tags = bundle.Tags,
    };
}
