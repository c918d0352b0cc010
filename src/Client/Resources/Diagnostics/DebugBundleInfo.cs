namespace BrennAsset;

/// <summary>A loaded bundle.</summary>
public class DebugBundleInfo : IComparable<DebugBundleInfo>
{
    public string BundleName = "";
    public int RefCount;
    public string Status = "";

    /// <summary>Not sent: the receiver knows it from the package.</summary>
    public string PackageName { get; set; } = "";

    public int CompareTo(DebugBundleInfo? other) => string.CompareOrdinal(BundleName, other?.BundleName);
}
