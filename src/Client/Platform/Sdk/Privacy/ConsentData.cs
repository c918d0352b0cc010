using KXSDK.Common;

namespace KXSDK;

/// <summary>What the player allows with his data.</summary>
public class ConsentData : KVObject
{
    public bool AdStorage { get; set; } = true;
    public bool AnalyticsStorage { get; set; } = true;
    public bool AdUserData { get; set; } = true;
    public bool AdPersonalization { get; set; } = true;
}
