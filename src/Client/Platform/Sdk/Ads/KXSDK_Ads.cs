/*
 * Forwards ad requests to KXInternal.ExtendPlatform, which is null where ads aren't supported. The
 * Show methods first store their handler in a static slot of KXInternal, then start the ad; hiding
 * and destroying only pass on the ad unit id.
 */
using KXSDK.Internal;

namespace KXSDK.Interface;

/// <summary>Shows ads. On platforms without ad support, these methods do nothing and invoke no callback.</summary>
public static class KXSDK_Ads
{
    public static void ShowReward(this QuonSDK sdk, KXAdParam adParam, KXRewardAdCallback? handler)
    {
        if (KXInternal.ExtendPlatform is not { } platform)
            return;
        // Set before the ad starts, so a callback raised during that call finds it. A later call
        // replaces it, even for another ad unit.
        KXInternal.AdRewardHandler = handler;
        platform.ShowReward(adParam);
    }

    public static void ShowInterstitial(this QuonSDK sdk, KXAdParam adParam, KXAdCallback? handler)
    {
        if (KXInternal.ExtendPlatform is not { } platform)
            return;
        KXInternal.AdInterstitialHandler = handler;
        platform.ShowInterstitial(adParam);
    }

    public static void ShowCustomAd(this QuonSDK sdk, KXCustomAdParam adParam, KXCustomAdCallback? handler)
    {
        if (KXInternal.ExtendPlatform is not { } platform)
            return;
        KXInternal.AdCustomHandler = handler;
        platform.ShowCustomAd(adParam);
    }

    public static void HideCustomAd(this QuonSDK sdk, string adUnitId) => KXInternal.ExtendPlatform?.HideCustomAd(adUnitId);

    public static void DestroyAd(this QuonSDK sdk, string adUnitId) => KXInternal.ExtendPlatform?.DestroyAd(adUnitId);
}
