namespace KXSDK;

/// <summary>Which advert to show.</summary>
public class KXAdParam
{
    public string? AdUnitId { get; set; }
}
