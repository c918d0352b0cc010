namespace BrennAsset;

/// <summary>A loaded bundle in a <see cref="DebugReport"/>.</summary>
public class DebugBundleInfo : IComparable<DebugBundleInfo>
{
    public string BundleName = "";
    public int RefCount;
    public string Status = "";

    /// <summary>Not serialized: the receiver takes it from the enclosing <see cref="DebugPackageData"/>.</summary>
    public string PackageName { get; set; } = "";

    public int CompareTo(DebugBundleInfo? other) => string.CompareOrdinal(BundleName, other?.BundleName);
}
