using System.Text.Json.Nodes;
using Desktop.Native;
using Engine.Application;
using Engine.Hosting;
using KXSDK;
using KXSDK.Account;
using KXSDK.Common;
using KXSDK.Extend.StageCrash;
using KXSDK.Interface;
using Plugins.ORVKChatSDKV2;

namespace Desktop.Tests.Native;

/// <summary>Tests the desktop platform SDK through the client's API.</summary>
public sealed class PlatformSdkTests : IDisposable
{
    private readonly string data = Directory.CreateTempSubdirectory("quon-").FullName;
    private readonly List<string> received = [];
    private HeadlessHost? host;

    public void Dispose()
    {
        host?.Dispose();
        Directory.Delete(data, recursive: true);
    }

    [Fact]
    public void Init_succeeds_and_reports_the_configured_package()
    {
        QuonSDK sdk = Start(("Sdk.GameId", "7"), ("Sdk.Channel", "dev"));
        sdk.Init(result => received.Add($"init {result.Code} {result.Message}"));
        Assert.Empty(received);
        host!.Step();
        Assert.Equal(["init 0 Success"], received);
        Assert.Equal("KXPackageInfo{gameId=7, env=0, region=, channel=dev, pkgId=}", sdk.GetPackageInfo()!.ToString());
        Assert.Equal("7", KXSDK.Internal.KXConfig.GameId.ToString());
        Dictionary<string, object?> attributes = sdk.GetReportBaseAttributes(KXReportType.BI)!;
        Assert.Equal([Device.Id, App.Identifier, App.Version], [attributes["kx_device_id"], attributes["packageName"], attributes["appVersion"]]);
    }

    [Theory]
    [InlineData("10000", "init 10000")]
    [InlineData("none", "")]
    public void A_setting_makes_init_fail_or_never_respond(string setting, string expected)
    {
        QuonSDK sdk = Start(("Sdk.InitCode", setting), ("Sdk.PackageInfo", "null"));
        sdk.Init(result => received.Add($"init {result.Code}"));
        host!.Step(frames: 5);
        Assert.Equal(expected, string.Join(" ", received));
        Assert.Null(sdk.GetPackageInfo());
    }

    [Fact]
    public void The_guest_id_persists_and_the_token_is_never_stored_or_logged()
    {
        KXUser first = SignIn(LoginType.Auto), again = SignIn(LoginType.Guest);
        Assert.Equal((true, false), (first.IsNew, again.IsNew));
        Assert.Equal(first.UserId, again.UserId);
        Assert.NotEqual(first.Token, again.Token);
        Assert.False(again.IsBound(SocialType.Facebook));

        QuonSDK.Instance.TraceEvent(KXReportType.BI, "Login", new() { ["accessToken"] = again.Token });
        StageCrashWrapper.LogException(new CrashException("Refused", $$"""{"token":"{{again.Token}}"}""", null));
        QuonSDK.Instance.Logout();
        host!.Step();
        Assert.Null(QuonSDK.Instance.GetCurrentUser());
        foreach (string file in Directory.GetFiles(data, "*", SearchOption.AllDirectories))
            Assert.DoesNotContain(again.Token!, File.ReadAllText(file));
        Assert.DoesNotContain(host.Entries, entry => entry.Text.Contains(again.Token!));
    }

    [Fact]
    public void Unsupported_operations_report_an_error()
    {
        QuonSDK sdk = Start();
        sdk.AddAccountHandler((type, result) => received.Add($"{type} {result.Code} {result.User}"));
        sdk.Login(LoginType.Facebook);
        sdk.LoginPassword("n", "p");
        sdk.ResetAccount();
        sdk.SwitchAccount(SocialType.Google, silent: true);
        sdk.BindAccount(SocialType.Google, silent: true);
        sdk.UpdateBindAccount(SocialType.Google);
        sdk.UnbindAccount(SocialType.Google);
        sdk.DeleteAccount();
        sdk.RecoverAccount();
        sdk.SafeVerify(VerifyType.Phone, canOtherVerify: true, result => received.Add($"verify {result.Code}"));
        sdk.ShareLink(ShareChannel.System, new KXLinkContent(), result => received.Add($"share {result.Code}"));
        sdk.Friends(SocialType.Facebook, result => received.Add($"friends {result.Code}"));
        sdk.RedeemCode("x", result => received.Add($"redeem {result.Code}"));
        sdk.RequestAuthorization(KXAuthorizationType.Notification, on => received.Add("request " + on));
        sdk.Authorized(KXAuthorizationType.Notification, on => received.Add("authorized " + on));
        sdk.OpenLauncherPrivacy(on => received.Add("privacy " + on));
        sdk.ShowWebView("file:///etc/passwd", hidden: false, "", result => received.Add($"web {result.Code}"));
        Assert.Empty(received);
        host!.Step();
        Assert.Equal(
        [
            "Login 11002 ", "Login 10013 ", "Reset 10013 ", "Switch 11002 ", "Bind 11002 ", "Bind 11002 ", "Unbind 11002 ",
            "DeleteAccount 10013 ", "RevokeDeletion 10013 ",
            "verify 10013", "share 10013", "friends 11002", "redeem 10013", "request False", "authorized False", "privacy False", "web 10002",
        ], received);
        Assert.Contains("10013", ORVKChatSDKV2API.Instance.gameCallSdk("openChat", "{}"));
    }

    [Fact]
    public void Every_native_method_that_the_client_calls_exists()
    {
        QuonSDK sdk = Start();
        sdk.OpenPrivacy();
        sdk.SetConsentData(null);
        sdk.EnterGame(new KXPlayer());
        sdk.UpdatePlayerInfo(new KXPlayer());
        sdk.UserCenter();
        sdk.ShowFAQs(new AttachParams());
        sdk.ShowSingleFAQ(new FaqParams());
        sdk.SetUnreadMessageCountHandler(null);
        sdk.GetReportBaseAttributes(KXReportType.BI, attributes => received.Add("attributes " + attributes!.Count));
        sdk.AddPushDeviceTokenHandler(null);
        sdk.AddRecvNotificationHandler(null);
        sdk.ClearNotifications([1]);
        sdk.ClearAllNotifications();
        sdk.CancelPendingNotifications([1]);
        sdk.CancelAllPendingNotifications();
        sdk.SendLocalNotification(new KXNotification());
        sdk.CreateNotificationChannel(new KXNotificationChannel());
        sdk.OpenNotificationChannelSetting("");
        sdk.DeleteNotificationChannel("");
        sdk.DeleteNotificationChannelGroup("");
        sdk.ShowCommunity(CommunityType.Facebook);
        sdk.ShowCommunity("https://quon.example/community");
        sdk.AddDeepLinkHandler(null);
        sdk.AddHeadsetConnectHandler(null);
        sdk.StoreReview();
        sdk.StoreDetails();
        sdk.UpdateSDKLanguage("de");
        sdk.ShowWebView("https://quon.example/news", hidden: true, "", result => received.Add($"web {result.Code}"));
        sdk.AddScreenChangeHandler(size => received.Add($"screen {size.Width} {size.Height}"));
        Assert.Empty(sdk.GetNotificationChannelIds());
        Assert.Empty(sdk.GetSdkPluginVersions());
        Assert.Null(sdk.GetPrivacyRegionData().RegionCode);
        var platform = KXSDK.Internal.KXInternal.Platform;
        Assert.Equal((App.Version, "1"), (platform.AppVersionName(), platform.AppVersionCode()));
        Assert.NotEmpty(platform.SDKVersion()!);

        host!.Resize(600, 800);
        host.Step(frames: 3);
        Assert.Equal(["attributes 4", "web 0", "screen 600 800"], received);
        Assert.Equal(["https://quon.example/community", "https://quon.example/news"], host.OpenedUrls);
        sdk.StoreReview();
        Assert.Single(host.Entries, entry => entry.Text.Contains("storeReview"));
    }

    [Fact]
    public void Events_and_errors_are_written_to_the_journal()
    {
        QuonSDK sdk = Start();
        sdk.Init(null);
        sdk.SetCrashlyticsCustomKeys(new() { ["guild"] = "狼" });
        sdk.TraceEvent(KXReportType.Facebook, "Tutorial", new() { ["step"] = 3, ["pushToken"] = "s3cret" });
        sdk.TraceEvent(KXReportType.BI, "Empty", null);
        Log.Error("NullReferenceException: not set");
        sdk.SetConsentData(new ConsentData { AnalyticsStorage = false });
        sdk.TraceEvent(KXReportType.BI, "Refused", null);

        string[] events = File.ReadAllLines(data + "/sdk/events.jsonl");
        Assert.Equal(["kx_stage_init_start", "kx_stage_call_init", "Tutorial", "Empty"], events.Select(line => (string?)JsonNode.Parse(line)!["name"]));
        Assert.StartsWith("""{"type":20,"name":"Tutorial","payload":{"step":3,"pushToken":"***"},"time":""", events[2]);
        JsonNode error = JsonNode.Parse(Assert.Single(File.ReadAllLines(data + "/sdk/errors.jsonl")))!;
        Assert.Equal(("NullReferenceException", "not set", "狼"), ((string?)error["name"], (string?)error["reason"], (string?)error["keys"]!["guild"]));
        Assert.Equal("Events_and_errors_are_written_to_the_journal", (string?)error["stackTrace"]![0]!["method"]);
    }

    [Fact]
    public void An_unwritable_sdk_folder_only_logs_warnings_and_fails_the_login()
    {
        File.WriteAllText(data + "/sdk", "a file where the folder should be");
        QuonSDK sdk = Start();
        sdk.AddAccountHandler((type, result) => received.Add($"{type} {result.Code}"));
        sdk.TraceEvent(KXReportType.BI, "lost", null);
        sdk.Login(LoginType.Auto);
        host!.Step();
        Assert.Equal([$"Login {KXCode.SYSTEM_ERROR}"], received);
        Assert.All(host.Entries, entry => Assert.True(entry.Kind is LogKind.Info or LogKind.Warning));
    }

    [Fact]
    public void The_exit_handler_runs_before_the_application_quits()
    {
        QuonSDK sdk = Start();
        sdk.AddExitHandler(result => received.Add($"exit {result.Code} {host!.QuitAsked}"));
        sdk.Exit();
        host!.Step();
        Assert.Equal(["exit 0 False"], received);
        Assert.True(host.QuitAsked);
    }

    private QuonSDK Start(params (string Name, string Value)[] settings)
    {
        host?.Dispose();
        host = new HeadlessHost(new HostSettings
        {
            Persistent = data,
            Version = "1.2.3",
            Identifier = "com.quon.test",
            Values = settings.ToDictionary(value => value.Name, value => value.Value),
        });
        NativeClasses.Register();
        return QuonSDK.Instance;
    }

    private KXUser SignIn(LoginType type)
    {
        Start().Login(type);
        Assert.Null(QuonSDK.Instance.GetCurrentUser());
        host!.Step();
        return QuonSDK.Instance.GetCurrentUser()!;
    }
}
