/*
 * Separates the public extension methods, such as those of KXSDK_Account and KXSDK_Event, from the
 * native SDK behind them; AndroidPlatform is one implementation. Where a result comes later, the
 * extension method stores a handler in KXInternal before calling in here. Methods with a return
 * type answer within the call.
 */
using KXSDK.Interface;

namespace KXSDK.Internal.Platform;

/// <summary>The operations of the native SDK. Asynchronous results arrive through <see cref="KXSDKCallback"/>.</summary>
public interface IPlatform
{
    void SetSceneObjectName(string sceneObjectName);
    void Init();

    string? GetPrivacyRegionData();
    void OpenPrivacy();
    void OpenLauncherPrivacy();
    void SetConsentData(string consentData);

    void EnterGame(KXPlayer player);
    void UpdatePlayerInfo(KXPlayer player);

    void Login(LoginType type);
    void LoginPassword(string username, string pwd);
    void ResetAccount();
    void Logout();
    /// <summary>
    /// Must answer synchronously, since KXUser builds dictionary keys from it. The result is the
    /// native bind number, which may differ from the enum's own value.
    /// </summary>
    int SocialType2BindType(SocialType socialType);
    void Exit();
    void SwitchAccount(SocialType type, bool silent);
    void BindAccount(SocialType type, bool silent);
    void UpdateBindAccount(SocialType type);
    void UnbindAccount(SocialType type);
    void DeleteAccount();
    void RecoverAccount();
    void UserCenter();

    void ShowFAQ(AttachParams attach);
    void ShowSingleFAQ(FaqParams attach);
    void SetUnreadMessageCountHandler();

    void TraceEvent(KXReportType type, string eventName, Dictionary<string, object?>? payload);
    /// <summary>
    /// Returns raw JSON text, where null or empty means no attributes to KXSDK_Event.
    /// GetBaseAttributes is the asynchronous counterpart.
    /// </summary>
    string? GetReportBaseAttributes(KXReportType reportType);
    void GetBaseAttributes(KXReportType reportType);

    void AddPushDeviceTokenHandler();
    void AddRecvNotificationHandler();
    void ClearNotifications(int[] ids);
    void ClearAllNotifications();
    void CancelPendingNotifications(int[] ids);
    void CancelAllPendingNotifications();
    void SendLocalNotification(KXNotification notification);
    void CreateNotificationChannel(KXNotificationChannel notificationChannel);
    string? GetNotificationChannelIds();
    void OpenNotificationChannelSetting(string channelId);
    void DeleteNotificationChannel(string channelId);
    void DeleteNotificationChannelGroup(string groupId);

    void Share(ShareChannel channel, string content);
    void ShowCommunity(CommunityType type);
    void ShowCommunity(string communityUrl);
    void Friends(SocialType type);

    void AddDeepLinkHandler();
    void AddHeadsetConnectHandler();
    void AddScreenChangeHandler();
    /// <summary>
    /// An implementation may leave this empty, as AndroidPlatform does, so calling it doesn't
    /// guarantee any notification.
    /// </summary>
    void AddSilentModeHandler();
    void StoreReview();
    void StoreDetails();
    void ShowWebView(string url, bool hidden, string color);
    void RequestAuthorization(KXAuthorizationType type);
    void Authorized(KXAuthorizationType type);

    string? ConfigAttrs();
    string? GetPackageInfo();
    string? SDKVersion();
    string? AppVersionName();
    string? AppVersionCode();
    /// <summary>
    /// The dictionary itself is never null, but a plugin's version can be.
    /// </summary>
    Dictionary<string, string?> GetSDKPluginVersions();

    /// <summary>
    /// Takes JSON text that the caller has already serialised, not a dictionary as TraceEvent does.
    /// </summary>
    void SetCrashlyticsCustomKeys(string properties);
    void RecordException(string name, string reason, string stackTrace);
    void SafeVerify(VerifyType verifyType, bool canOtherVerify);
    void UpdateSDKLanguage(string language);
    void RedeemCode(string code);
}
