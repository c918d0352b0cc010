/*
 * Optional companion to IPlatform: KXInternal.ExtendPlatform may be null, and KXSDK_Ads then does
 * nothing. Ad handlers are stored in KXInternal before the call, while GetWxMgUser receives its
 * callback as an argument.
 */
using Engine.Graphics;
using KXSDK.Account;

namespace KXSDK.Internal.Platform;

/// <summary>Features that only some platforms support: ads and mini-game services.</summary>
public interface IExtendPlatform
{
    void ShowReward(KXAdParam param);
    void ShowInterstitial(KXAdParam param);
    void ShowCustomAd(KXCustomAdParam param);
    void HideCustomAd(string adUnitId);
    void DestroyAd(string adUnitId);
    void SubscribeMessage(string[] tempId);
    void SubscribeSystemMessage(string[] types);
    void GetWxMgUser(Action<KXWxMgUser> callback);
    void SaveUserRecord(int score, Dictionary<string, object?> ext);
    void ShowFriendsRank(Texture texture, int x, int y, int width, int height);
    void HideFriendRank();
}
