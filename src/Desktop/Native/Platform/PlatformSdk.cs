using System.Text.Json.Nodes;
using Engine.Application;
using Engine.Scene;
using KXSDK;
using KXSDK.Account;
using KXSDK.Common;

namespace Desktop.Native;

/// <summary>
/// The desktop implementation of the native platform SDK: a guest account, a local journal of events and errors, and opening URLs. Other
/// operations are reported as not supported. Results are sent as engine messages, so they arrive in a later frame.
/// </summary>
internal sealed class PlatformSdk
{
    public const string ClassName = "com.quon.sdk.stage.StageBridge";

    private const string Refused = "0";

    private readonly GuestAccount guest = new();
    private string receiver = "";
    private ScreenWatch? screen;
    private string crashKeys = "{}";
    private bool keepsEvents = true;

    public void setSceneObjectName(string name) => receiver = name;

    public void initNativeSDK()
    {
        // Tests set another code to simulate a failure, or "none" to simulate an SDK that never responds.
        if (int.TryParse(Settings.Text("Sdk.InitCode", "0"), out int code))
            Send("InitCallback", ResultOf(code, code == KXCode.Success ? KXMessage.Success : KXMessage.Unknown));
    }

    public string getConfigAttrs() => TextOf(new JsonObject { ["base"] = Package.Attributes() });

    public string getPackageInfo() => Settings.Text("Sdk.PackageInfo") is { Length: > 0 } text ? text : TextOf(Package.Info());

    public string getSDKVersion() => typeof(PlatformSdk).Assembly.GetName().Version!.ToString(3);

    public string getAppVersionName() => App.Version;

    public string getAppVersionCode() => Package.VersionCode.ToString();

    public string getSdkPluginVersions() => "{}";

    public void exit()
    {
        Send("ExitCallback", ResultOf(KXCode.Success, KXMessage.Success));
        // Queued after the message, so that the exit handler runs before the application quits.
        MainThread.Post(App.Quit);
    }

    public void login(int type)
    {
        if ((LoginType)type is not (LoginType.Auto or LoginType.Guest or LoginType.LastAccount))
        {
            RefuseAccount(AccountHandlerType.Login, KXCode.SOCIAL_TYPE_NOT_SUPPORT);
            return;
        }

        try
        {
            SendAccount(AccountHandlerType.Login, KXCode.Success, KXMessage.Success, guest.SignIn());
        }
        catch (Exception e) when (e is IOException or UnauthorizedAccessException)
        {
            Log.Warning($"The guest account can't be kept: {e.Message}");
            SendAccount(AccountHandlerType.Login, KXCode.SYSTEM_ERROR, e.Message);
        }
    }

    public void logout() => SendAccount(AccountHandlerType.Logout, KXCode.Success, KXMessage.Success);

    public void loginPassword(string username, string pwd) => RefuseAccount(AccountHandlerType.Login);

    public void resetAccount() => RefuseAccount(AccountHandlerType.Reset);

    public void switchAccount(int type, bool silent) => RefuseAccount(AccountHandlerType.Switch, KXCode.SOCIAL_TYPE_NOT_SUPPORT);

    public void bindAccount(int type, bool silent) => RefuseAccount(AccountHandlerType.Bind, KXCode.SOCIAL_TYPE_NOT_SUPPORT);

    public void updateBind(int type) => RefuseAccount(AccountHandlerType.Bind, KXCode.SOCIAL_TYPE_NOT_SUPPORT);

    public void unbindAccount(int type) => RefuseAccount(AccountHandlerType.Unbind, KXCode.SOCIAL_TYPE_NOT_SUPPORT);

    public void deleteAccount() => RefuseAccount(AccountHandlerType.DeleteAccount);

    public void recoverAccount() => RefuseAccount(AccountHandlerType.RevokeDeletion);

    public void userCenter() => NotHere.Note();

    public int social2BindType(int type) => type;

    public void safeVerify(int type, bool canOtherVerify) => Refuse("SafeVerifyCallback");

    public void enterGame(string player) => NotHere.Note();

    public void updatePlayerInfo(string player) => NotHere.Note();

    public void traceEvent(int type, string name, string payload)
    {
        if (keepsEvents)
            Journal.Add("events", new() { ["type"] = type, ["name"] = name, ["payload"] = JsonNode.Parse(payload) });
    }

    public string getSyncBaseAttributes(int type) => TextOf(Package.DeviceAttributes());

    public void getBaseAttributes(int type) => Send("AttributesCallback", getSyncBaseAttributes(type));

    public void setCrashlyticsCustomKeys(string properties) => crashKeys = properties;

    /// <summary>Writes an error to the journal. May be called from any thread, including one with an unhandled exception.</summary>
    public void recordException(string name, string reason, string stackTrace) =>
        Journal.Add("errors", new() { ["name"] = name, ["reason"] = reason, ["stackTrace"] = JsonNode.Parse(stackTrace), ["keys"] = JsonNode.Parse(crashKeys) });

    public string getPrivacyRegionData() => "";

    public void openPrivacy()
    {
        if (Settings.Text("Sdk.PrivacyPolicy") is { Length: > 0 } address)
            App.OpenUrl(address);
        else
            NotHere.Note();
    }

    public void openLauncherPrivacy() => Send("OpenLauncherPrivacyCallback", Refused);

    public void setConsentData(string consentData) =>
        keepsEvents = consentData.Length == 0 || JsonNode.Parse(consentData)?["analyticsStorage"]?.GetValue<bool>() != false;

    public void requestPermission(int type) => Send("RequestAuthorizationCallback", Refused);

    public void hasPermission(int type) => Send("AuthorizedCallback", Refused);

    public void showWebView(string url, bool hidden, string color) =>
        Send("WebViewCallback", App.OpenUrl(url) ? ResultOf(KXCode.Success, KXMessage.Success) : ResultOf(KXCode.PARAMETER_ERROR, "The address can't be opened"));

    public void showCommunity(string communityUrl) => App.OpenUrl(communityUrl);

    public void showCommunity(int type) => NotHere.Note();

    public void share(int channel, string content) => Refuse("ShareCallback");

    public void friends(int type) => Refuse("FriendsCallback", KXCode.SOCIAL_TYPE_NOT_SUPPORT);

    public void redeemCode(string code) => Refuse("RedeemCodeCallback");

    public void setScreenChangedListener()
    {
        screen?.Dispose();
        screen = new ScreenWatch(() => Send("ScreenChangedCallback", new JsonObject { ["width"] = Screen.Width, ["height"] = Screen.Height }));
    }

    public void setDeepLinkListener() => NotHere.Note();

    public void setHeadsetConnectListener() => NotHere.Note();

    public void storeReview() => NotHere.Note();

    public void storeDetails() => NotHere.Note();

    public void showFAQ(string parameters) => NotHere.Note();

    public void showSingleFAQ(string parameters) => NotHere.Note();

    public void setUnreadMessageCountListener() => NotHere.Note();

    public void updateSDKLanguage(string language) => NotHere.Note();

    public void setPushTokenListener() => NotHere.Note();

    public void setNotificationListener() => NotHere.Note();

    public void sendLocalNotification(string notification) => NotHere.Note();

    public void createNotificationChannel(string channel) => NotHere.Note();

    public string getNotificationChannelIds() => "[]";

    public void openNotificationChannelSetting(string channelId) => NotHere.Note();

    public void deleteNotificationChannel(string channelId) => NotHere.Note();

    public void deleteNotificationChannelGroup(string groupId) => NotHere.Note();

    public void clearNotifications(int[] ids) => NotHere.Note();

    public void clearAllNotifications() => NotHere.Note();

    public void cancelPendingNotifications(int[] ids) => NotHere.Note();

    public void cancelAllPendingNotifications() => NotHere.Note();

    private static JsonObject ResultOf(int code, string message) => new() { ["code"] = code, ["message"] = message };

    private static string TextOf(JsonObject value) => value.ToJsonString(Json.Options(JsonStyle.Members));

    private void Send(string method, JsonObject answer) => Send(method, TextOf(answer));

    private void Send(string method, string text) => Messages.Send(receiver, method, text);

    private void Refuse(string method, int code = KXCode.METHOD_UNSPPORT) => Send(method, ResultOf(code, NotHere.Text));

    private void RefuseAccount(AccountHandlerType type, int code = KXCode.METHOD_UNSPPORT) => SendAccount(type, code, NotHere.Text);

    private void SendAccount(AccountHandlerType type, int code, string message, JsonObject? data = null)
    {
        JsonObject result = ResultOf(code, message);
        if (data != null)
            result["data"] = data;
        Send("AccountCallback", new JsonObject { ["type"] = (int)type, ["result"] = result });
    }
}
