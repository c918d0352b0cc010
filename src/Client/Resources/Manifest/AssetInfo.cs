namespace BrennAsset;

/// <summary>A handle to an asset of the manifest, shared by all lookups of it. For an unknown location it holds only the error.</summary>
public sealed class AssetInfo
{
    private readonly PackageAsset? packageAsset;

    internal AssetInfo(PackageAsset packageAsset, Type assetType) => (this.packageAsset, AssetType) = (packageAsset, assetType);

    internal AssetInfo(string error) => Error = error;

    /// <summary>The name under which the asset was last requested.</summary>
    public string resKey { get; internal set; } = "";

    public Type? AssetType { get; private set; }

    public string Error { get; } = "";

    public bool IsInvalid => packageAsset == null;

    public string AssetPath => packageAsset?.AssetPath ?? "";

    public string Address => packageAsset?.Address ?? "";

    public static AssetInfo CreateAssetInfo(PackageAsset? packageAsset, Type assetType)
    {
        if (packageAsset == null)
            throw new InvalidOperationException("Should never get here !");
        AssetInfo handle = packageAsset.Handle ??= new AssetInfo(packageAsset, assetType);
        handle.AssetType = assetType;
        return handle;
    }
}
