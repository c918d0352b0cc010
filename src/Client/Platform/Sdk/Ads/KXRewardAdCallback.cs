namespace KXSDK;

/// <summary>What happens to an advert that the player watches for a reward.</summary>
public class KXRewardAdCallback : KXAdCallback
{
    public Action? OnReward;
}
