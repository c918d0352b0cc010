/*
 * Implements IPlatform by calling methods of one native bridge object by name. Arguments are
 * reduced to types that cross the boundary simply: enums become their int values, and players,
 * notifications, payloads and FAQ parameters become JSON text. Getters return the native reply
 * from the same call, while void methods only start an operation or register a listener. Nothing
 * is caught here, so callers see native errors directly.
 */
using Engine.Application;
using Engine.Native;
using KXSDK.Common;
using KXSDK.Interface;

namespace KXSDK.Internal.Platform;

/// <summary>Maps each operation to a call of the native SDK by method name. Native errors are thrown as <see cref="NativeException"/>.</summary>
public class AndroidPlatform : IPlatform
{
    /// <summary>
    /// Created by the field initializer, so constructing an AndroidPlatform already calls the
    /// native side, and a failure there throws before the object exists. All methods share this one
    /// object.
    /// </summary>
    private readonly NativeObject mAndroidBridge = NativeSide.Create("com.quon.sdk.stage.StageBridge");

    public void SetSceneObjectName(string sceneObjectName) => mAndroidBridge.Call("setSceneObjectName", sceneObjectName);

    public void Init()
    {
        // Sent before initNativeSDK, so the native side has to accept traceEvent while it is still
        // uninitialised. If this call throws, initialisation is not reached.
        TraceEvent(KXReportType.BI, "kx_stage_call_init", []);
        mAndroidBridge.Call("initNativeSDK");
    }

    public string? GetPrivacyRegionData() => mAndroidBridge.Call<string?>("getPrivacyRegionData");

    public void OpenPrivacy() => mAndroidBridge.Call("openPrivacy");

    public void OpenLauncherPrivacy() => mAndroidBridge.Call("openLauncherPrivacy");

    public void SetConsentData(string consentData) => mAndroidBridge.Call("setConsentData", consentData);

    /// <summary>
    /// A null player is passed on as null instead of throwing here. UpdatePlayerInfo and the
    /// notification methods treat their argument the same way.
    /// </summary>
    public void EnterGame(KXPlayer player) => mAndroidBridge.Call("enterGame", player?.ToJSON());

    public void UpdatePlayerInfo(KXPlayer player) => mAndroidBridge.Call("updatePlayerInfo", player?.ToJSON());

    /// <summary>
    /// The native side receives only the number: LoginType.Guest arrives as 1 and LoginType.WX as
    /// 300. Changing an enum value therefore changes what is requested, though the C# code still
    /// compiles.
    /// </summary>
    public void Login(LoginType type) => mAndroidBridge.Call("login", (int)type);

    public void LoginPassword(string username, string pwd) => mAndroidBridge.Call("loginPassword", username, pwd);

    public void ResetAccount() => mAndroidBridge.Call("resetAccount");

    public void Logout() => mAndroidBridge.Call("logout");

    /// <summary>
    /// Answers within the call, because KXUser turns the result into a key of its Binds dictionary.
    /// If the native side returns 20, for example, KXUser looks up "20". Each GetBindInfo or
    /// IsBound call makes this native call again, and an error in it reaches their caller.
    /// </summary>
    public int SocialType2BindType(SocialType socialType) => mAndroidBridge.Call<int>("social2BindType", (int)socialType);

    public void Exit() => mAndroidBridge.Call("exit");

    public void SwitchAccount(SocialType type, bool silent) => mAndroidBridge.Call("switchAccount", (int)type, silent);

    public void BindAccount(SocialType type, bool silent) => mAndroidBridge.Call("bindAccount", (int)type, silent);

    public void UpdateBindAccount(SocialType type) => mAndroidBridge.Call("updateBind", (int)type);

    public void UnbindAccount(SocialType type) => mAndroidBridge.Call("unbindAccount", (int)type);

    public void DeleteAccount() => mAndroidBridge.Call("deleteAccount");

    public void RecoverAccount() => mAndroidBridge.Call("recoverAccount");

    public void UserCenter() => mAndroidBridge.Call("userCenter");

    /// <summary>
    /// The FAQ parameters go through MapOf rather than a ToJSON method, so their member names in
    /// the C# classes determine the names in the JSON.
    /// </summary>
    public void ShowFAQ(AttachParams attach) => mAndroidBridge.Call("showFAQ", MapOf(attach));

    public void ShowSingleFAQ(FaqParams attach) => mAndroidBridge.Call("showSingleFAQ", MapOf(attach));

    public void SetUnreadMessageCountHandler() => mAndroidBridge.Call("setUnreadMessageCountListener");

    /// <summary>
    /// The type selects the service by number, so KXReportType.Firebase is sent as 202. The payload
    /// is serialised here, so callers pass a dictionary and not JSON text.
    /// </summary>
    public void TraceEvent(KXReportType type, string eventName, Dictionary<string, object?>? payload) =>
        mAndroidBridge.Call("traceEvent", (int)type, eventName, KXJson.Write(payload));

    /// <summary>
    /// Calls the synchronous native variant and returns its text unparsed. KXSDK_Event turns null
    /// or empty text into an empty dictionary and parses anything else.
    /// </summary>
    public string? GetReportBaseAttributes(KXReportType reportType) => mAndroidBridge.Call<string?>("getSyncBaseAttributes", (int)reportType);

    /// <summary>
    /// Returns no data itself. KXSDK_Event stores the caller's handler in
    /// KXInternal.AttributesHandler before calling this, so that the later reply has somewhere to
    /// go.
    /// </summary>
    public void GetBaseAttributes(KXReportType reportType) => mAndroidBridge.Call("getBaseAttributes", (int)reportType);

    public void AddPushDeviceTokenHandler() => mAndroidBridge.Call("setPushTokenListener");

    public void AddRecvNotificationHandler() => mAndroidBridge.Call("setNotificationListener");

    /// <summary>
    /// An int[] can't be converted to an object array, so it is passed as one array argument and
    /// isn't spread into separate ones.
    /// </summary>
    public void ClearNotifications(int[] ids) => mAndroidBridge.Call("clearNotifications", ids);

    public void ClearAllNotifications() => mAndroidBridge.Call("clearAllNotifications");

    public void CancelPendingNotifications(int[] ids) => mAndroidBridge.Call("cancelPendingNotifications", ids);

    public void CancelAllPendingNotifications() => mAndroidBridge.Call("cancelAllPendingNotifications");

    public void SendLocalNotification(KXNotification notification) => mAndroidBridge.Call("sendLocalNotification", notification?.ToJSON());

    public void CreateNotificationChannel(KXNotificationChannel notificationChannel) =>
        mAndroidBridge.Call("createNotificationChannel", notificationChannel?.ToJSON());

    public string? GetNotificationChannelIds() => mAndroidBridge.Call<string?>("getNotificationChannelIds");

    public void OpenNotificationChannelSetting(string channelId) => mAndroidBridge.Call("openNotificationChannelSetting", channelId);

    public void DeleteNotificationChannel(string channelId) => mAndroidBridge.Call("deleteNotificationChannel", channelId);

    public void DeleteNotificationChannelGroup(string groupId) => mAndroidBridge.Call("deleteNotificationChannelGroup", groupId);

    public void Share(ShareChannel channel, string content) => mAndroidBridge.Call("share", (int)channel, content);

    public void ShowCommunity(CommunityType type) => mAndroidBridge.Call("showCommunity", (int)type);

    /// <summary>
    /// Shares its native name with the overload above; only the argument, a string here and an int
    /// there, tells the two apart.
    /// </summary>
    public void ShowCommunity(string communityUrl) => mAndroidBridge.Call("showCommunity", communityUrl);

    public void Friends(SocialType type) => mAndroidBridge.Call("friends", (int)type);

    public void AddDeepLinkHandler() => mAndroidBridge.Call("setDeepLinkListener");

    public void AddHeadsetConnectHandler() => mAndroidBridge.Call("setHeadsetConnectListener");

    public void AddScreenChangeHandler() => mAndroidBridge.Call("setScreenChangedListener");

    /// <summary>Does nothing: the Android SDK has no method for registering this listener.</summary>
    public void AddSilentModeHandler() { }

    public void StoreReview() => mAndroidBridge.Call("storeReview");

    public void StoreDetails() => mAndroidBridge.Call("storeDetails");

    /// <summary>
    /// Arguments are matched by position, so their order and types must agree with the native
    /// method.
    /// </summary>
    public void ShowWebView(string url, bool hidden, string color) => mAndroidBridge.Call("showWebView", url, hidden, color);

    public void RequestAuthorization(KXAuthorizationType type) => mAndroidBridge.Call("requestPermission", (int)type);

    /// <summary>
    /// The call has no return type, so the caller learns nothing from this method's return.
    /// </summary>
    public void Authorized(KXAuthorizationType type) => mAndroidBridge.Call("hasPermission", (int)type);

    public string? ConfigAttrs() => mAndroidBridge.Call<string?>("getConfigAttrs");

    public string? GetPackageInfo() => mAndroidBridge.Call<string?>("getPackageInfo");

    public string? SDKVersion() => mAndroidBridge.Call<string?>("getSDKVersion");

    public string? AppVersionName() => mAndroidBridge.Call<string?>("getAppVersionName");

    /// <summary>
    /// The version code is returned as text, whereas PluginTool.GetBundleVersionCode returns an
    /// int.
    /// </summary>
    public string? AppVersionCode() => mAndroidBridge.Call<string?>("getAppVersionCode");

    /// <summary>Returns the versions keyed by plugin name. A version that isn't a string becomes null.</summary>
    public Dictionary<string, string?> GetSDKPluginVersions() =>
        KXJson.ReadObject(mAndroidBridge.Call<string?>("getSdkPluginVersions"))?.ToDictionary(plugin => plugin.Key, plugin => plugin.Value as string) ?? [];

    /// <summary>
    /// Expects finished JSON text: KXSDK_Event serialises the dictionary before calling, unlike
    /// TraceEvent, which serialises its payload itself.
    /// </summary>
    public void SetCrashlyticsCustomKeys(string properties) => mAndroidBridge.Call("setCrashlyticsCustomKeys", properties);

    public void RecordException(string name, string reason, string stackTrace) => mAndroidBridge.Call("recordException", name, reason, stackTrace);

    public void SafeVerify(VerifyType verifyType, bool canOtherVerify) => mAndroidBridge.Call("safeVerify", (int)verifyType, canOtherVerify);

    public void UpdateSDKLanguage(string language) => mAndroidBridge.Call("updateSDKLanguage", language);

    public void RedeemCode(string code) => mAndroidBridge.Call("redeemCode", code);

    /// <summary>
    /// Returns JSON text, not a map object. The members are written first, and LowerFirst then
    /// works on the finished text.
    /// </summary>
    private static string MapOf(object parameters) => KXJsonUtils.LowerFirst(Json.Write(parameters, JsonStyle.Members));
}
