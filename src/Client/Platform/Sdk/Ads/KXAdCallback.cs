namespace KXSDK;

/// <summary>What happens to an advert.</summary>
public class KXAdCallback
{
    public Action? OnAdLoad;
    public Action? OnAdShow;
    public Action? OnAdClose;
    public Action<KXAdResult>? OnAdError;
}
