using KXSDK.Common;

namespace KXSDK;

/// <summary>The player's consent to the use of their data for ads and analytics.</summary>
public class ConsentData : KVObject
{
    public bool AdStorage { get; set; } = true;
    public bool AnalyticsStorage { get; set; } = true;
    public bool AdUserData { get; set; } = true;
    public bool AdPersonalization { get; set; } = true;
}
