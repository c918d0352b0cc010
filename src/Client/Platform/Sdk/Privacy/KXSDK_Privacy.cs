using KXSDK.Common;
using KXSDK.Internal;

namespace KXSDK.Interface;

/// <summary>Privacy pages and the player's consent.</summary>
public static class KXSDK_Privacy
{
    /// <summary>Returns the player's privacy region. Never null: the record is empty if the native side has no data.</summary>
    public static KXRegionData GetPrivacyRegionData(this QuonSDK sdk) =>
        (KXRegionData)KXJson.ReadObject(KXInternal.Platform.GetPrivacyRegionData()).ModelObject(typeof(KXRegionData))!;

    /// <summary>Shows the privacy prompt. The handler receives true if the player agreed, on the main thread.</summary>
    public static void OpenLauncherPrivacy(this QuonSDK sdk, Action<bool>? handler)
    {
        KXInternal.OpenLauncherPrivacyHandler = handler;
        KXInternal.Platform.OpenLauncherPrivacy();
    }

    public static void OpenPrivacy(this QuonSDK sdk) => KXInternal.Platform.OpenPrivacy();

    public static void SetConsentData(this QuonSDK sdk, ConsentData? consentData) => KXInternal.Platform.SetConsentData(consentData?.ToJSON() ?? "");
}
