namespace BrennAsset;

/// <summary>The manifests of a package, and what has to be downloaded for them.</summary>
public interface IManifestServices
{
    /// <summary>The version in use.</summary>
    PackageManifest? ActiveManifest { get; set; }

    /// <summary>The version that came with the application.</summary>
    PackageManifest? BuildinManifest { get; set; }

    AsyncOperationBase UpdatePackageManifestAsync(string packageVersion, int timeout);

    /// <summary>The missing bundles that carry one of the tags.</summary>
    List<BundleInfo> GetDownloadListByTags(IReadOnlyList<string>? tags);

    /// <summary>The missing bundles that carry none of the tags. Also counts those that were downloaded before.</summary>
    List<BundleInfo> GetDownloadListByFilterTags(IReadOnlyList<string>? filterTags, ref uint hasLoadedCnt, ref long hasLoadedSize, bool needFilter);

    /// <summary>The missing bundles that carry one of the first tags and none of the others; without filter all that are missing.</summary>
    List<BundleInfo> GetDownloadListByTagsAndFilterTags(IReadOnlyList<string>? tags, IReadOnlyList<string>? filterTags, bool needFilter);
}
