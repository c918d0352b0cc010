/*
 * Forwards FAQ requests to the current platform and keeps one unread-message handler in
 * KXInternal, so a new handler replaces the old one and null removes it.
 */
using KXSDK.Internal;

namespace KXSDK.Interface;

/// <summary>FAQ pages and customer support.</summary>
public static class KXSDK_CustomerService
{
    public static void ShowFAQs(this QuonSDK sdk, AttachParams attachParams) => KXInternal.Platform.ShowFAQ(attachParams);

    public static void ShowSingleFAQ(this QuonSDK sdk, FaqParams faqParams) => KXInternal.Platform.ShowSingleFAQ(faqParams);

    public static void SetUnreadMessageCountHandler(this QuonSDK sdk, Action<MsgData>? handler)
    {
        KXInternal.Platform.SetUnreadMessageCountHandler();
        KXInternal.UnreadMessageHandler = handler;
    }
}
