namespace KXSDK;

/// <summary>What happens to an advert with a place of its own.</summary>
public class KXCustomAdCallback : KXAdCallback
{
    public Action? OnAdHide;
}
