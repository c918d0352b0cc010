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

    private const string Denied = "0";

    private readonly GuestAccount guest = new();
    private string receiver = "";
    private ScreenWatcher? screen;
    private string crashKeys = "{}";
    private bool analyticsAllowed = true;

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
            SendAccountUnsupported(AccountHandlerType.Login, KXCode.SOCIAL_TYPE_NOT_SUPPORT);
            return;
        }

        try
        {
            SendAccount(AccountHandlerType.Login, KXCode.Success, KXMessage.Success, guest.SignIn());
        }
        catch (Exception e) when (e is IOException or UnauthorizedAccessException)
        {
            Log.Warning($"Failed to read or save the guest account: {e.Message}");
            SendAccount(AccountHandlerType.Login, KXCode.SYSTEM_ERROR, e.Message);
        }
    }

    public void logout() => SendAccount(AccountHandlerType.Logout, KXCode.Success, KXMessage.Success);

    public void loginPassword(string username, string pwd) => SendAccountUnsupported(AccountHandlerType.Login);

    public void resetAccount() => SendAccountUnsupported(AccountHandlerType.Reset);

    public void switchAccount(int type, bool silent) => SendAccountUnsupported(AccountHandlerType.Switch, KXCode.SOCIAL_TYPE_NOT_SUPPORT);

    public void bindAccount(int type, bool silent) => SendAccountUnsupported(AccountHandlerType.Bind, KXCode.SOCIAL_TYPE_NOT_SUPPORT);

    public void updateBind(int type) => SendAccountUnsupported(AccountHandlerType.Bind, KXCode.SOCIAL_TYPE_NOT_SUPPORT);

    public void unbindAccount(int type) => SendAccountUnsupported(AccountHandlerType.Unbind, KXCode.SOCIAL_TYPE_NOT_SUPPORT);

    public void deleteAccount() => SendAccountUnsupported(AccountHandlerType.DeleteAccount);

    public void recoverAccount() => SendAccountUnsupported(AccountHandlerType.RevokeDeletion);

    public void userCenter() => Unsupported.LogOnce();

    public int social2BindType(int type) => type;

    public void safeVerify(int type, bool canOtherVerify) => SendUnsupported("SafeVerifyCallback");

    public void enterGame(string player) => Unsupported.LogOnce();

    public void updatePlayerInfo(string player) => Unsupported.LogOnce();

    public void traceEvent(int type, string name, string payload)
    {
        if (analyticsAllowed)
            Journal.Add("events", new() { ["type"] = type, ["name"] = name, ["payload"] = JsonNode.Parse(payload) });
    }

    public string getSyncBaseAttributes(int type) => TextOf(Package.DeviceAttributes());

    public void getBaseAttributes(int type) => Send("AttributesCallback", getSyncBaseAttributes(type));

    public void setCrashlyticsCustomKeys(string properties) => crashKeys = properties;

    /// <summary>Writes an error to the journal. May be called from any thread, including one with an unhandled exception.</summary>
    public void recordException(string name, string reason, string stackTrace) =>
        Journal.Add("errors", new()
        {
            ["name"] = name,
            ["reason"] = reason,
            ["stackTrace"] = JsonNode.Parse(stackTrace),
            ["keys"] = JsonNode.Parse(crashKeys),
        });

    public string getPrivacyRegionData() => "";

    public void openPrivacy()
    {
        if (Settings.Text("Sdk.PrivacyPolicy") is { Length: > 0 } url)
            App.OpenUrl(url);
        else
            Unsupported.LogOnce();
    }

    public void openLauncherPrivacy() => Send("OpenLauncherPrivacyCallback", Denied);

    public void setConsentData(string consentData) =>
        analyticsAllowed = consentData.Length == 0 || JsonNode.Parse(consentData)?["analyticsStorage"]?.GetValue<bool>() != false;

    public void requestPermission(int type) => Send("RequestAuthorizationCallback", Denied);

    public void hasPermission(int type) => Send("AuthorizedCallback", Denied);

    public void showWebView(string url, bool hidden, string color) =>
        Send("WebViewCallback", App.OpenUrl(url) ? ResultOf(KXCode.Success, KXMessage.Success) : ResultOf(KXCode.PARAMETER_ERROR, "The URL can't be opened"));

    public void showCommunity(string communityUrl) => App.OpenUrl(communityUrl);

    public void showCommunity(int type) => Unsupported.LogOnce();

    public void share(int channel, string content) => SendUnsupported("ShareCallback");

    public void friends(int type) => SendUnsupported("FriendsCallback", KXCode.SOCIAL_TYPE_NOT_SUPPORT);

    public void redeemCode(string code) => SendUnsupported("RedeemCodeCallback");

    public void setScreenChangedListener()
    {
        screen?.Dispose();
        screen = new ScreenWatcher(() => Send("ScreenChangedCallback", new JsonObject { ["width"] = Screen.Width, ["height"] = Screen.Height }));
    }

    public void setDeepLinkListener() => Unsupported.LogOnce();

    public void setHeadsetConnectListener() => Unsupported.LogOnce();

    public void storeReview() => Unsupported.LogOnce();

    public void storeDetails() => Unsupported.LogOnce();

    public void showFAQ(string parameters) => Unsupported.LogOnce();

    public void showSingleFAQ(string parameters) => Unsupported.LogOnce();

    public void setUnreadMessageCountListener() => Unsupported.LogOnce();

    public void updateSDKLanguage(string language) => Unsupported.LogOnce();

    public void setPushTokenListener() => Unsupported.LogOnce();

    public void setNotificationListener() => Unsupported.LogOnce();

    public void sendLocalNotification(string notification) => Unsupported.LogOnce();

    public void createNotificationChannel(string channel) => Unsupported.LogOnce();

    public string getNotificationChannelIds() => "[]";

    public void openNotificationChannelSetting(string channelId) => Unsupported.LogOnce();

    public void deleteNotificationChannel(string channelId) => Unsupported.LogOnce();

    public void deleteNotificationChannelGroup(string groupId) => Unsupported.LogOnce();

    public void clearNotifications(int[] ids) => Unsupported.LogOnce();

    public void clearAllNotifications() => Unsupported.LogOnce();

    public void cancelPendingNotifications(int[] ids) => Unsupported.LogOnce();

    public void cancelAllPendingNotifications() => Unsupported.LogOnce();

    private static JsonObject ResultOf(int code, string message) => new() { ["code"] = code, ["message"] = message };

    private static string TextOf(JsonObject value) => value.ToJsonString(Json.Options(JsonStyle.Members));

    private void Send(string method, JsonObject payload) => Send(method, TextOf(payload));

    private void Send(string method, string text) => Messages.Send(receiver, method, text);

    private void SendUnsupported(string method, int code = KXCode.METHOD_UNSPPORT) => Send(method, ResultOf(code, Unsupported.Message));

    private void SendAccountUnsupported(AccountHandlerType type, int code = KXCode.METHOD_UNSPPORT) => SendAccount(type, code, Unsupported.Message);

    private void SendAccount(AccountHandlerType type, int code, string message, JsonObject? data = null)
    {
        JsonObject result = ResultOf(code, message);
        if (data != null)
            result["data"] = data;
        Send("AccountCallback", new JsonObject { ["type"] = (int)type, ["result"] = result });
    }
}
