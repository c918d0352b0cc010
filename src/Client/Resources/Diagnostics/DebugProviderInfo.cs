namespace BrennAsset;

/// <summary>A loaded asset.</summary>
public class DebugProviderInfo : IComparable<DebugProviderInfo>
{
    public string AssetPath = "";
    public string SpawnScene = "";
    public string SpawnTime = "";
    public long LoadingTime;
    public int RefCount;
    public string Status = "";
    public List<DebugBundleInfo> DependBundleInfos = [];

    /// <summary>Not sent: the receiver knows it from the package.</summary>
    public string PackageName { get; set; } = "";

    public int CompareTo(DebugProviderInfo? other) => string.CompareOrdinal(AssetPath, other?.AssetPath);
}
