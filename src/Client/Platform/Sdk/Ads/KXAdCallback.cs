namespace KXSDK;

/// <summary>Callbacks for the lifecycle of an ad.</summary>
public class KXAdCallback
{
    public Action? OnAdLoad;
    public Action? OnAdShow;
    public Action? OnAdClose;
    public Action<KXAdResult>? OnAdError;
}
