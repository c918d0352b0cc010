namespace KXSDK;

/// <summary>Callbacks for a banner ad.</summary>
public class KXBannerAdCallback : KXAdCallback
{
    public Action? OnAdHide;
}
