namespace BrennAsset;

/// <summary>A loaded asset in a <see cref="DebugReport"/>.</summary>
public class DebugProviderInfo : IComparable<DebugProviderInfo>
{
    public string AssetPath = "";
    public string SpawnScene = "";
    public string SpawnTime = "";
    public long LoadingTime;
    public int RefCount;
    public string Status = "";
    public List<DebugBundleInfo> DependBundleInfos = [];

    /// <summary>Not serialized: the receiver takes it from the enclosing <see cref="DebugPackageData"/>.</summary>
    public string PackageName { get; set; } = "";

    public int CompareTo(DebugProviderInfo? other) => string.CompareOrdinal(AssetPath, other?.AssetPath);
}
