namespace KXSDK;

/// <summary>Callbacks for a custom-positioned ad.</summary>
public class KXCustomAdCallback : KXAdCallback
{
    public Action? OnAdHide;
}
