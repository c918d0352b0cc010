using KXSDK.Common;
using KXSDK.Internal;

namespace KXSDK.Interface;

/// <summary>Redeems gift codes. The handler is invoked later, on the main thread.</summary>
public static class KXSDK_Campaign
{
    public static void RedeemCode(this QuonSDK sdk, string code, Action<KXResult>? handler)
    {
        KXInternal.RedeemCodeHandler = handler;
        KXInternal.Platform.RedeemCode(code);
    }
}
