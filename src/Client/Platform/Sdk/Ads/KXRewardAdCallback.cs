namespace KXSDK;

/// <summary>Callbacks for a rewarded ad.</summary>
public class KXRewardAdCallback : KXAdCallback
{
    public Action? OnReward;
}
