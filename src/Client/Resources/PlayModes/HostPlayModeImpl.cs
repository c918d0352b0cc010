/*
 * Resolves bundles for a client with content servers and lists what is still to be downloaded.
 * InitializeAsync stores the servers and the query service, then starts the operation that sets
 * the manifests; before that the download lists are empty. CreateBundleInfo looks in the cache,
 * then in the built-in files, and last builds remote addresses through ConvertToDownloadInfo. The
 * manifest operations work on this object: they set its manifests, and an update checks
 * RequestedVersion before it activates its own.
 */
namespace BrennAsset;

/// <summary>Loads content from the cache, else from the built-in files, else from the content servers.</summary>
public sealed class HostPlayModeImpl : PlayModeImpl, IRemoteServices
{
    /// <summary>
    /// Only the starting capacity of the download lists, which grow beyond it.
    /// </summary>
    private const int ListCapacity = 1000;

    private string packageName = "";
    private string defaultHostServer = "";
    /// <summary>
    /// While this holds an entry, ConvertToDownloadInfo uses it instead of defaultHostServer.
    /// </summary>
    private string[]? defaultHostServers;
    private string fallbackHostServer = "";
    private IQueryServices queryServices = null!;

    public AsyncOperationBase InitializeAsync(string packageName, bool locationToLower, string defaultHostServer, string fallbackHostServer,
        IQueryServices queryServices, string[]? defaultHostServers = null)
    {
        this.packageName = packageName;
        _locationToLower = locationToLower;
        this.queryServices = queryServices;
        SetServers(defaultHostServer, defaultHostServers, fallbackHostServer);
        return Start(new HostPlayModeInitializationOperation(this, packageName));
    }

    /// <summary>The version of the latest update, so that a slower earlier one doesn't activate its own afterwards.</summary>
    internal string? RequestedVersion { get; private set; }

    public override AsyncOperationBase UpdatePackageManifestAsync(string packageVersion, int timeout)
    {
        // Set before the operation starts, because the operation compares its own version with
        // this one at the end. If 1.1 is requested and then 1.2, the operation for 1.1 fails
        // instead of activating its manifest.
        RequestedVersion = packageVersion;
        return Start(new HostPlayModeUpdatePackageManifestOperation(this, packageName, packageVersion));
    }

    public string GetRemoteMainURL(string fileName) => UrlOf(defaultHostServer, fileName);

    /// <summary>
    /// An empty result, for a null or empty list, tells ConvertToDownloadInfo to use the single
    /// main server.
    /// </summary>
    public string[] GetRemoteMainURLs(string fileName) =>
        defaultHostServers is { Length: > 0 } servers ? Array.ConvertAll(servers, server => UrlOf(server, fileName)) : [];

    public string GetRemoteFallbackURL(string fileName) => UrlOf(fallbackHostServer, fileName);

    /// <summary>
    /// Leaves the server list as it is, so a list with entries still comes first for downloads.
    /// </summary>
    public void UpdateRemoveUrl(string defaultHostServer, string fallbackHostServer) =>
        (this.defaultHostServer, this.fallbackHostServer) = (defaultHostServer, fallbackHostServer);

    public void UpdateRemoveUrl(string[] defaultHostServers, string fallbackHostServer) =>
        (this.defaultHostServers, this.fallbackHostServer) = (defaultHostServers, fallbackHostServer);

    public override List<BundleInfo> GetDownloadListByTags(IReadOnlyList<string>? tags) => ListMissing(bundle => bundle.HasTag(tags));

    /// <summary>
    /// Without needFilter both tag lists are ignored and the result is every missing bundle.
    /// </summary>
    public override List<BundleInfo> GetDownloadListByTagsAndFilterTags(IReadOnlyList<string>? tags, IReadOnlyList<string>? filterTags, bool needFilter) =>
        ListMissing(bundle => !needFilter || bundle.HasTag(tags) && !bundle.HasTag(filterTags));

    public override List<BundleInfo> GetDownloadListByFilterTags(IReadOnlyList<string>? filterTags, ref uint hasLoadedCnt,
        ref long hasLoadedSize, bool needFilter)
    {
        (hasLoadedCnt, hasLoadedSize) = (0, 0);
        var list = new List<BundleInfo>(ListCapacity);
        foreach (PackageBundle bundle in ActiveManifest?.BundleList ?? [])
        {
            // Built-in bundles are skipped before the cache is asked, so they count neither as
            // loaded nor as missing. With a cached bundle of 10 bytes, a built-in one of 20 and a
            // missing one of 30, the count is 1, the size 10, and the list holds only the last.
            if (needFilter && bundle.HasTag(filterTags) || IsBuildinPackageBundle(bundle))
                continue;
            if (IsCachedPackageBundle(bundle))
            {
                hasLoadedCnt++;
                hasLoadedSize += bundle.FileSize;
            }
            else
            {
                list.Add(ConvertToDownloadInfo(bundle));
            }
        }

        return list;
    }

    internal void SetServers(string defaultHostServer, string[]? defaultHostServers, string fallbackHostServer)
    {
        this.defaultHostServer = defaultHostServer;
        this.defaultHostServers = defaultHostServers;
        this.fallbackHostServer = fallbackHostServer;
    }

    protected override BundleInfo CreateBundleInfo(PackageBundle? bundle, AssetInfo? assetInfo)
    {
        if (bundle == null)
            throw Unreachable();
        // The cache goes first, so a bundle that is both cached and built in is loaded from the
        // cache.
        if (IsCachedPackageBundle(bundle))
            return new BundleInfo(bundle, BundleInfo.ELoadMode.LoadFromCache);
        return IsBuildinPackageBundle(bundle) ? new BundleInfo(bundle, BundleInfo.ELoadMode.LoadFromStreaming) : ConvertToDownloadInfo(bundle);
    }

    /// <summary>
    /// Each segment is escaped on its own so that the slashes stay separators: "a b/c#.bundle"
    /// becomes "a%20b/c%23.bundle" after the server and a slash.
    /// </summary>
    private static string UrlOf(string server, string fileName) => $"{server}/{string.Join('/', fileName.Split('/').Select(Uri.EscapeDataString))}";

    private bool IsBuildinPackageBundle(PackageBundle bundle) => queryServices.QueryStreamingAssets(bundle.FileName, bundle.PackageName);

    private List<BundleInfo> ListMissing(Func<PackageBundle, bool> filter)
    {
        var list = new List<BundleInfo>(ListCapacity);
        foreach (PackageBundle bundle in ActiveManifest?.BundleList ?? [])
        {
            // The filter runs first, so the cache and the query service are asked only about
            // bundles that match.
            if (filter(bundle) && !IsCachedPackageBundle(bundle) && !IsBuildinPackageBundle(bundle))
                list.Add(ConvertToDownloadInfo(bundle));
        }

        return list;
    }

    private BundleInfo ConvertToDownloadInfo(PackageBundle bundle)
    {
        // With a server list the bundle gets the addresses on all its servers, led by the first;
        // otherwise the single main address fills both arguments.
        string[] urls = GetRemoteMainURLs(bundle.FileName);
        if (urls.Length > 0)
            return new BundleInfo(bundle, BundleInfo.ELoadMode.LoadFromRemote, urls, urls[0]);
        string url = GetRemoteMainURL(bundle.FileName);
        return new BundleInfo(bundle, BundleInfo.ELoadMode.LoadFromRemote, url, url);
    }
}
