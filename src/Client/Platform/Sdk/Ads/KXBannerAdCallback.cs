namespace KXSDK;

/// <summary>What happens to a banner.</summary>
public class KXBannerAdCallback : KXAdCallback
{
    public Action? OnAdHide;
}
