using KXSDK.Common;

namespace KXSDK;

/// <summary>The player's region, which determines the privacy rules that apply.</summary>
public class KXRegionData : KVObject
{
    public string? RegionCode { get; set; }
    public bool IsEuropeanUnion { get; set; }

    public override string ToString() => $"KXRegionData{{regionCode={RegionCode}, isEuropeanUnion={IsEuropeanUnion}}}";
}
