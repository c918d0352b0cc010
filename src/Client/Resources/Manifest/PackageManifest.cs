namespace BrennAsset;

/// <summary>The assets and bundles of one version of a package.</summary>
public sealed class PackageManifest
{
    public string FileVersion = "";
    /// <summary>True if assets are loaded by address instead of by path.</summary>
    public bool EnableAddressable;
    /// <summary>The naming scheme of bundle files; see <see cref="ManifestTools.GetRemoteBundleFileName"/>.</summary>
    public int OutputNameStyle;
    public string PackageName = "";
    public string PackageVersion = "";
    /// <summary>All bundles; a bundle's ID is its index in this list.</summary>
    public List<PackageBundle> BundleList = [];
    public List<PackageAsset> WavroAssetList = [];
    public Dictionary<string, PackageBundle> BundleDic = [];

    private bool isInitAssetPathMapping;
    private bool locationToLower;
    private HashSet<string>? fileHashes;
    private Dictionary<string, string>? locations;

    // In a manifest from a file, the first use of any of these three creates the records of all assets. To look up a single one, use the methods below.
    public List<PackageAsset> AssetList
    {
        get => field ??= FileAssets?.ToList() ?? [];
        set;
    }

    public Dictionary<string, PackageAsset> AssetDic
    {
        get => field ??= FileAssets?.ToList().ToDictionary(asset => asset.AssetPath) ?? [];
        set;
    }

    public Dictionary<string, string> AssetPathMapping
    {
        get => locations ??= FileAssets is { HasAddresses: true } assets ? assets.ToList().ToDictionary(asset => asset.Address, asset => asset.AssetPath) : [];
        set => locations = value;
    }

    /// <summary>The assets of a manifest that was read from a file; null for one that was put together in memory.</summary>
    internal ManifestAssets? FileAssets { get; set; }

    /// <summary>Builds the lookup from location to asset path. Later calls do nothing.</summary>
    public void InitAssetPathMapping(bool locationToLower)
    {
        if (isInitAssetPathMapping)
            return;
        isInitAssetPathMapping = true;
        if (EnableAddressable)
            MapAddresses(locationToLower);
        else
            MapPaths(locationToLower);
    }

    /// <summary>The asset's path; empty when the location is unknown.</summary>
    public string MappingToAssetPath(string? location)
    {
        if (string.IsNullOrEmpty(location))
        {
            BrennLogger.Error("Failed to mapping location to asset path, The location is null or empty.");
            return "";
        }

        return TryMappingToAssetPath(location);
    }

    public string TryMappingToAssetPath(string? location)
    {
        if (string.IsNullOrEmpty(location))
            return "";
        if (locationToLower)
            location = location.ToLowerInvariant();
        if (FileAssets is { HasAddresses: true } assets)
            return assets.FindByAddress(location)?.AssetPath ?? "";
        return AssetPathMapping.GetValueOrDefault(location, "");
    }

    public bool TryGetPackageAsset(string assetPath, [NotNullWhen(true)] out PackageAsset? result) =>
        (result = FindAsset(assetPath)) != null;

    /// <summary>The bundle that holds an asset.</summary>
    public PackageBundle GetMainPackageBundle(string assetPath)
    {
        PackageAsset asset = RequireAsset(assetPath);
        return RequireBundle(asset.BundleID, assetPath);
    }

    public PackageBundle? TryGetMainPackageBundle(string assetPath) =>
        TryGetPackageAsset(assetPath, out PackageAsset? asset) && IsBundle(asset.BundleID) ? BundleList[asset.BundleID] : null;

    /// <summary>The other bundles that an asset depends on.</summary>
    public PackageBundle[] GetAllDependencies(string assetPath)
    {
        int[] ids = RequireAsset(assetPath).DependIDs;
        if (ids.Length == 0)
            return [];
        var bundles = new PackageBundle[ids.Length];
        for (int i = 0; i < ids.Length; i++)
            bundles[i] = RequireBundle(ids[i], assetPath);
        return bundles;
    }

    public string GetBundleName(int bundleID) =>
        IsBundle(bundleID) ? BundleList[bundleID].BundleName : throw new ArgumentException($"Invalid bundle id : {bundleID}");

    public PackageBundle? GetPackageBundleByBundleName(string bundleName) => BundleDic.GetValueOrDefault(bundleName);

    /// <summary>Whether a cached file belongs to this version.</summary>
    public bool IsIncludeBundleFile(string cacheGUID)
    {
        fileHashes ??= [.. BundleList.Select(bundle => bundle.FileHash)];
        return fileHashes.Contains(cacheGUID);
    }

    /// <summary>Returns the handle of an asset, never null: for an unknown location <see cref="AssetInfo.IsInvalid"/> is true.</summary>
    public AssetInfo ConvertLocationToAssetInfo(string? location, Type assetType)
    {
        PackageAsset? asset = FileAssets is { HasAddresses: true } assets && !string.IsNullOrEmpty(location)
            ? assets.FindByAddress(location) : FindAsset(MappingToAssetPath(location));
        if (asset != null)
            return AssetInfo.CreateAssetInfo(asset, assetType);
        return new AssetInfo(string.IsNullOrEmpty(location) ? "The location is null or empty !" : $"The location is invalid : {location}");
    }

    internal void Add(PackageBundle bundle)
    {
        BundleList.Add(bundle);
        bundle.ParseBundle(PackageName, OutputNameStyle);
        BundleDic.Add(bundle.BundleName, bundle);
    }

    internal void BindWavroAssets()
    {
        WavroAssetList = FileAssets!.WavroAssets;
        foreach (PackageAsset asset in WavroAssetList)
            RequireBundle(asset.BundleID, asset.AssetPath).wavroAsset = asset;
    }

    private void MapAddresses(bool locationToLower)
    {
        if (locationToLower)
            BrennLogger.Error("Addressable not support location to lower !");
        if (FileAssets != null)
        {
            locations = null;
            FileAssets.IndexAddresses();
            return;
        }

        locations = new(AssetList.Count);
        foreach (PackageAsset asset in AssetList)
        {
            if (!locations.TryAdd(asset.Address, asset.AssetPath))
                throw new InvalidDataException($"Address have existed : {asset.Address}");
        }
    }

    private void MapPaths(bool locationToLower)
    {
        this.locationToLower = locationToLower;
        locations = new(2 * AssetList.Count);
        foreach (PackageAsset asset in AssetList)
        {
            string location = locationToLower ? asset.AssetPath.ToLowerInvariant() : asset.AssetPath;
            if (!locations.TryAdd(location, asset.AssetPath))
                throw new InvalidDataException($"AssetPath have existed : {location}");
            if (Path.HasExtension(location))
                locations.TryAdd(StringUtility.RemoveExtension(location), asset.AssetPath);
        }
    }

    private PackageAsset? FindAsset(string assetPath) => FileAssets != null ? FileAssets.FindByPath(assetPath) : AssetDic.GetValueOrDefault(assetPath);

    private PackageAsset RequireAsset(string assetPath) =>
        FindAsset(assetPath) ?? throw new InvalidOperationException("Should never get here !");

    private PackageBundle RequireBundle(int bundleID, string assetPath) =>
        IsBundle(bundleID) ? BundleList[bundleID] : throw new ArgumentException($"Invalid bundle id : {bundleID} Asset path : {assetPath}");

    private bool IsBundle(int bundleID) => (uint)bundleID < (uint)BundleList.Count;
}
