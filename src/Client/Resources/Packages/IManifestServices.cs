namespace BrennAsset;

/// <summary>The manifests of a package, and what has to be downloaded for them.</summary>
public interface IManifestServices
{
    /// <summary>The manifest in use.</summary>
    PackageManifest? ActiveManifest { get; set; }

    /// <summary>The manifest that shipped with the application.</summary>
    PackageManifest? BuildinManifest { get; set; }

    AsyncOperationBase UpdatePackageManifestAsync(string packageVersion, int timeout);

    /// <summary>The missing bundles that carry one of the tags.</summary>
    List<BundleInfo> GetDownloadListByTags(IReadOnlyList<string>? tags);

    /// <summary>The missing bundles that have none of the tags. Also returns the number and size of such bundles that are cached.</summary>
    List<BundleInfo> GetDownloadListByFilterTags(IReadOnlyList<string>? filterTags, ref uint hasLoadedCnt, ref long hasLoadedSize, bool needFilter);

    /// <summary>
    /// The missing bundles that have one of <paramref name="tags"/> and none of <paramref name="filterTags"/>;
    /// all missing bundles if <paramref name="needFilter"/> is false.
    /// </summary>
    List<BundleInfo> GetDownloadListByTagsAndFilterTags(IReadOnlyList<string>? tags, IReadOnlyList<string>? filterTags, bool needFilter);
}
