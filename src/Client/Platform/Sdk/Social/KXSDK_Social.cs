/*
 * Starts social requests by storing the caller's handler in KXInternal and then calling the
 * platform, which receives no handler itself. Results therefore come back through the stored slot,
 * and a new request of the same kind replaces the handler of the one before.
 */
using KXSDK.Common;
using KXSDK.Internal;

namespace KXSDK.Interface;

/// <summary>Sharing, community pages and friends. Links and photos use the same handler slot. Handlers are invoked on the main thread.</summary>
public static class KXSDK_Social
{
    public static void ShareLink(this QuonSDK sdk, ShareChannel channel, KXLinkContent content, Action<KXResult>? handler) => Share(channel, content, handler);

    public static void SharePhoto(this QuonSDK sdk, ShareChannel channel, KXPhotoContent content, Action<KXResult>? handler) =>
        Share(channel, content, handler);

    public static void ShowCommunity(this QuonSDK sdk, CommunityType type) => KXInternal.Platform.ShowCommunity(type);

    public static void ShowCommunity(this QuonSDK sdk, string communityUrl) => KXInternal.Platform.ShowCommunity(communityUrl);

    public static void Friends(this QuonSDK sdk, SocialType type, Action<KXFriendsResult>? handler)
    {
        KXInternal.FriendsHandler = handler;
        KXInternal.Platform.Friends(type);
    }

    private static void Share(ShareChannel channel, KVObject content, Action<KXResult>? handler)
    {
        // Set before the platform call, so that even an immediate result finds this handler and
        // not the previous one.
        KXInternal.ShareHandler = handler;
        KXInternal.Platform.Share(channel, content.ToJSON());
    }
}
