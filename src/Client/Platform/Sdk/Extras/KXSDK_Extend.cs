using KXSDK.Common;
using KXSDK.Internal;

namespace KXSDK.Interface;

/// <summary>
/// Deep links, store pages, web views, permissions and device events. There is one handler per callback type, and a new one replaces the
/// old. Handlers are invoked on the main thread.
/// </summary>
public static class KXSDK_Extend
{
    public static void AddDeepLinkHandler(this QuonSDK sdk, Action<string>? handler)
    {
        KXInternal.DeepLinkHandler = handler;
        KXInternal.Platform.AddDeepLinkHandler();
    }

    /// <summary>Asks the player for a review.</summary>
    public static void StoreReview(this QuonSDK sdk) => KXInternal.Platform.StoreReview();

    /// <summary>Opens the game's page in the store.</summary>
    public static void StoreDetails(this QuonSDK sdk) => KXInternal.Platform.StoreDetails();

    public static void ShowWebView(this QuonSDK sdk, string url, bool hidden, string color, Action<KXResult>? handler)
    {
        KXInternal.WebViewHandler = handler;
        KXInternal.Platform.ShowWebView(url, hidden, color);
    }

    /// <summary>Prompts the player for a permission. The handler receives true if it was granted.</summary>
    public static void RequestAuthorization(this QuonSDK sdk, KXAuthorizationType type, Action<bool>? handler)
    {
        KXInternal.RequestAuthorizationHandler = handler;
        KXInternal.Platform.RequestAuthorization(type);
    }

    /// <summary>Checks a permission without prompting. The handler receives true if it is granted.</summary>
    public static void Authorized(this QuonSDK sdk, KXAuthorizationType type, Action<bool>? handler)
    {
        KXInternal.AuthorizedHandler = handler;
        KXInternal.Platform.Authorized(type);
    }

    public static void AddHeadsetConnectHandler(this QuonSDK sdk, Action<bool>? handler)
    {
        KXInternal.HeadsetConnectHandler = handler;
        KXInternal.Platform.AddHeadsetConnectHandler();
    }

    public static void AddScreenChangeHandler(this QuonSDK sdk, Action<KXSize>? handler)
    {
        KXInternal.ScreenChangeHandler = handler;
        KXInternal.Platform.AddScreenChangeHandler();
    }

    public static void AddSilentModeHandler(this QuonSDK sdk, Action<bool>? handler)
    {
        KXInternal.SilentModeHandler = handler;
        KXInternal.Platform.AddSilentModeHandler();
    }

    /// <summary>Subscribes to message templates on mini-game platforms. Shares its handler with <see cref="SubscribeSystemMessage"/>.</summary>
    public static void SubscribeMessage(this QuonSDK sdk, string[] tempIds, Action<Dictionary<string, object?>?>? handler)
    {
        KXInternal.SubscribeMessageHandler = handler;
        KXInternal.ExtendPlatform?.SubscribeMessage(tempIds);
    }

    public static void SubscribeSystemMessage(this QuonSDK sdk, string[] types, Action<Dictionary<string, object?>?>? handler)
    {
        KXInternal.SubscribeMessageHandler = handler;
        KXInternal.ExtendPlatform?.SubscribeSystemMessage(types);
    }
}
