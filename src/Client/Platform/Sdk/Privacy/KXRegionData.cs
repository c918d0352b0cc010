using KXSDK.Common;

namespace KXSDK;

/// <summary>Whose privacy rules hold.</summary>
public class KXRegionData : KVObject
{
    public string? RegionCode { get; set; }
    public bool IsEuropeanUnion { get; set; }

    public override string ToString() => $"KXRegionData{{regionCode={RegionCode}, isEuropeanUnion={IsEuropeanUnion}}}";
}
