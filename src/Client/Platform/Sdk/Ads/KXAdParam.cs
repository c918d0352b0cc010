namespace KXSDK;

/// <summary>Identifies the ad unit to show.</summary>
public class KXAdParam
{
    public string? AdUnitId { get; set; }
}
