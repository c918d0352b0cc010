/*
 * Checks what QuonSDK sends to the native side and how it reads the values returned at once. The
 * recorder Sdk logs each native call as text, which Take returns and clears, and replies with
 * whatever a test puts into Answers under the method name. The tests therefore set an answer, call
 * the SDK, and compare the recorded calls or the parsed value. Init is the exception: it finishes
 * only when Answer delivers an InitCallback.
 */
using Engine.Scene;
using KXSDK;
using KXSDK.Common;
using KXSDK.Interface;
using KXSDK.Internal;

namespace Client.Tests.Platform;

public sealed class SdkOperationTests : SdkFixture
{
    /// <summary>
    /// Each row pairs an SDK call with the one native call it must cause, arguments included. Enums
    /// passed as arguments appear as numbers, records as JSON. Rows that pass a null handler show
    /// that the native side is called even when nobody waits for the answer.
    /// </summary>
    [Fact]
    public void Every_operation_is_one_native_call()
    {
        QuonSDK sdk = QuonSDK.Instance;
        Assert.Same(sdk, QuonSDK.Instance);
        // The first access to Instance tells the native side which scene object receives the
        // callbacks; the second access adds no call. Taking the call here also keeps it out of the
        // first row.
        Assert.Equal(["setSceneObjectName(KXSDKCallback)"], Sdk.Take());
        Assert.Single(SceneObject.FindAll<KXSDKCallback>());

        // The empty ServerId is sent as "1", both on entering the game and on updating the player.
        var player = new KXPlayer { PlayerId = "7", ServerId = "", CreateTime = 5 };
        // Custom keys have their first letter lowered, so VipLevel is sent as vipLevel, but a_B is
        // kept. Unset values such as the tags are sent as null here, whereas notifications and
        // shared content leave them out.
        var faq = new AttachParams { EntranceId = "E1", CustomData = new() { ["VipLevel"] = 3, ["a_B"] = true }, ServiceChannel = ServiceChannel.AIHelp };
        (Action Call, string Expected)[] operations =
        [
            (sdk.OpenPrivacy, "openPrivacy()"),
            (() => sdk.OpenLauncherPrivacy(null), "openLauncherPrivacy()"),
            (() => sdk.SetConsentData(new ConsentData { AdStorage = false }),
                """setConsentData({"adStorage":false,"analyticsStorage":true,"adUserData":true,"adPersonalization":true})"""),
            (() => sdk.SetConsentData(null), "setConsentData()"),
            (() => sdk.EnterGame(player), """enterGame({"playerId":"7","serverId":"1","createTime":5})"""),
            (() => sdk.UpdatePlayerInfo(player), """updatePlayerInfo({"playerId":"7","serverId":"1","createTime":5})"""),
            (() => sdk.Login(LoginType.UI), "login(5)"),
            (() => sdk.LoginPassword("n", "p"), "loginPassword(n, p)"),
            (sdk.ResetAccount, "resetAccount()"),
            (sdk.Logout, "logout()"),
            (sdk.Exit, "exit()"),
            (() => sdk.SwitchAccount(SocialType.Google, silent: true), "switchAccount(21, True)"),
            (() => sdk.BindAccount(SocialType.WX, silent: false), "bindAccount(300, False)"),
            (() => sdk.UpdateBindAccount(SocialType.Phone), "updateBind(11)"),
            (() => sdk.UnbindAccount(SocialType.Email), "unbindAccount(12)"),
            (sdk.DeleteAccount, "deleteAccount()"),
            (sdk.RecoverAccount, "recoverAccount()"),
            (sdk.UserCenter, "userCenter()"),
            (() => sdk.ShowFAQs(faq),
                """showFAQ({"entranceId":"E1","welcomeMessage":null,"tags":null,"customData":{"vipLevel":3,"a_B":true},"serviceChannel":240})"""),
            (() => sdk.ShowSingleFAQ(new FaqParams { ShowConversation = ShowConversationMoment.Always }),
                """showSingleFAQ({"faqId":null,"showConversation":2,"serviceChannel":0})"""),
            (() => sdk.SetUnreadMessageCountHandler(null), "setUnreadMessageCountListener()"),
            (() => sdk.TraceEvent(KXReportType.BI, "e", new() { ["env"] = KXEnv.SANDBOX, ["list"] = new[] { 1.5, 2 }, ["text"] = "狼<\"", ["no"] = null }),
                """traceEvent(203, e, {"env":"SANDBOX","list":[1.5,2],"text":"狼<\"","no":null})"""),
            (() => sdk.TraceEvent(KXReportType.Facebook, "e", null), "traceEvent(20, e, null)"),
            (() => sdk.GetReportBaseAttributes(KXReportType.BI), "getSyncBaseAttributes(203)"),
            (() => sdk.GetReportBaseAttributes(KXReportType.Adjust, null), "getBaseAttributes(201)"),
            (() => sdk.AddPushDeviceTokenHandler(null), "setPushTokenListener()"),
            (() => sdk.AddRecvNotificationHandler(null), "setNotificationListener()"),
            (() => sdk.ClearNotifications([3, 5]), "clearNotifications([3 5])"),
            (sdk.ClearAllNotifications, "clearAllNotifications()"),
            (() => sdk.CancelPendingNotifications([3]), "cancelPendingNotifications([3])"),
            (sdk.CancelAllPendingNotifications, "cancelAllPendingNotifications()"),
            (() => sdk.SendLocalNotification(new KXNotification { Id = 100, Sound = "", Style = NotificationStyle.Custom }),
                """sendLocalNotification({"id":100,"sound":"","delayMs":0,"intervalMs":0,"style":1})"""),
            (() => sdk.CreateNotificationChannel(new KXNotificationChannel { ChannelId = "c" }),
                """createNotificationChannel({"channelId":"c","lights":false,"vibrate":false})"""),
            (() => sdk.GetNotificationChannelIds(), "getNotificationChannelIds()"),
            (() => sdk.OpenNotificationChannelSetting("c"), "openNotificationChannelSetting(c)"),
            (() => sdk.DeleteNotificationChannel("c"), "deleteNotificationChannel(c)"),
            (() => sdk.DeleteNotificationChannelGroup("g"), "deleteNotificationChannelGroup(g)"),
            (() => sdk.ShareLink(ShareChannel.Line, new KXLinkContent { LinkUrl = "u" }, null), """share(222, {"type":"link","linkUrl":"u"})"""),
            (() => sdk.SharePhoto(ShareChannel.System, new KXPhotoContent { Caption = "c" }, null), """share(0, {"type":"photo","caption":"c"})"""),
            (() => sdk.ShowCommunity(CommunityType.YouTube), "showCommunity(221)"),
            (() => sdk.ShowCommunity("https://a"), "showCommunity(https://a)"),
            (() => sdk.Friends(SocialType.VK, null), "friends(25)"),
            (() => sdk.AddDeepLinkHandler(null), "setDeepLinkListener()"),
            (() => sdk.AddHeadsetConnectHandler(null), "setHeadsetConnectListener()"),
            (() => sdk.AddScreenChangeHandler(null), "setScreenChangedListener()"),
            (sdk.StoreReview, "storeReview()"),
            (sdk.StoreDetails, "storeDetails()"),
            (() => sdk.ShowWebView("u", hidden: true, "#fff", null), "showWebView(u, True, #fff)"),
            (() => sdk.RequestAuthorization(KXAuthorizationType.Camera, null), "requestPermission(3)"),
            (() => sdk.Authorized(KXAuthorizationType.Notification, null), "hasPermission(1)"),
            (() => sdk.GetPackageInfo(), "getPackageInfo()"),
            (() => KXInternal.Platform.SDKVersion(), "getSDKVersion()"),
            (() => KXInternal.Platform.AppVersionName(), "getAppVersionName()"),
            (() => KXInternal.Platform.AppVersionCode(), "getAppVersionCode()"),
            (() => sdk.GetSdkPluginVersions(), "getSdkPluginVersions()"),
            (() => sdk.SetCrashlyticsCustomKeys(new() { ["k"] = 1 }), """setCrashlyticsCustomKeys({"k":1})"""),
            (() => sdk.SafeVerify(VerifyType.Email, canOtherVerify: true, null), "safeVerify(12, True)"),
            (() => sdk.UpdateSDKLanguage("de"), "updateSDKLanguage(de)"),
            (() => sdk.RedeemCode("x", null), "redeemCode(x)"),
            (() => sdk.GetPrivacyRegionData(), "getPrivacyRegionData()"),
        ];
        // The rows share one SDK instance. Package info is cached only once it has a game id, and
        // no answer is set here, so its row does reach the native side.
        foreach (var (call, expected) in operations)
        {
            call();
            // Comparing the whole list fails on a missing call as well as on an extra one.
            Assert.Equal([expected], Sdk.Take());
        }

        // These three make no native call. Of the two handlers checked afterwards, the one for the
        // subscription is kept, while the one for the reward ad is not.
        sdk.AddSilentModeHandler(_ => { });
        sdk.ShowReward(new KXAdParam(), new KXRewardAdCallback());
        sdk.SubscribeMessage(["a"], _ => { });
        Assert.Empty(Sdk.Take());
        Assert.Null(KXInternal.AdRewardHandler);
        Assert.NotNull(KXInternal.SubscribeMessageHandler);
    }

    /// <summary>
    /// Follows Init through two callbacks. The handler gets an answer for each of them, but the
    /// configuration is fetched only for the first.
    /// </summary>
    [Fact]
    public void Init_is_traced_and_reads_the_configuration_once()
    {
        var results = new List<string>();
        // The value types are mixed on purpose of the check below: the text "7" must become a
        // number, the number 5 a text, and "yes" is not accepted as true.
        Sdk.Answers["getConfigAttrs"] = """{"base":{"env":"SANDBOX","gameId":"7","region":"CN","channel":5,"keepGuest":"yes"}}""";
        // The second Init takes over the handler, so "replaced" must not show up in the results.
        QuonSDK.Instance.Init(_ => results.Add("replaced"));
        QuonSDK.Instance.Init(result => results.Add($"{result.Code} {KXConfig.GameId}"));
        // Only the first four calls are compared, since the second Init adds calls of its own
        // after them.
        Assert.Equal(["setSceneObjectName(KXSDKCallback)", "traceEvent(203, kx_stage_init_start, {})",
            "traceEvent(203, kx_stage_call_init, {})", "initNativeSDK()"], Sdk.Take()[..4]);
        // Init alone gives no result; that needs the callback from the native side.
        Assert.Empty(results);
        // An empty text counts as success with code 0.
        Answer("InitCallback", "");
        Assert.Equal(["traceEvent(203, kx_stage_received_init_callback, {})", "traceEvent(203, kx_stage_init_finish, {})", "getConfigAttrs()"], Sdk.Take());
        Answer("InitCallback", """{"code":10000,"message":"Net error","isSuccess":true}""");
        // Two calls instead of three: the configuration is not requested again.
        Assert.Equal(2, Sdk.Take().Length);
        // The handler reads the game id while it runs, so the 7 shows that the configuration is
        // already available to it. The code 10000 is passed on although the text also claims
        // success.
        Assert.Equal(["0 7", "10000 7"], results);
        // Missing values are written as null, and the converted ones show their new types: gameId
        // 7, channel "5" and keepGuest false.
        Assert.Equal("""{"env":"SANDBOX","gameId":7,"keepGuest":false,"channel":"5","region":"CN","pkgId":null,"privacyPolicy":null,"userProtocol":null}""",
            KXConfig.ToJsonString());
        // The address depends on the configuration just read: the environment and the region both
        // appear in it.
        Assert.Equal("https://sandbox.cn.account.quon.example/api/v1/guest", HttpDefine.GuestUrl);
        Assert.Contains(Host.Entries, entry => entry.Text == "Stage package version: 1.7.8-fix3");
    }

    /// <summary>
    /// The four cases are unusable values, a base of the wrong type, text that is no JSON, and a
    /// failing native call. In each one the init handler must still run once and the game id stay
    /// 0.
    /// </summary>
    [Theory]
    [InlineData("""{"base":{"env":"MOON","gameId":"x"}}""")]
    [InlineData("""{"base":[]}""")]
    [InlineData("no json")]
    [InlineData(null)]
    public void An_invalid_configuration_does_not_block_init(string? text)
    {
        int answers = 0;
        // Attribute arguments cannot hold an exception, so null stands for one. The cast gives the
        // two sides of ?? a common type.
        Sdk.Answers["getConfigAttrs"] = text ?? (object)new InvalidOperationException("broken");
        QuonSDK.Instance.Init(_ => answers++);
        Answer("InitCallback", "{}");
        Assert.Equal((1, 0), (answers, KXConfig.GameId));
    }

    /// <summary>
    /// The order of the steps matters: as soon as an answer has a game id it is cached, and later
    /// answers would no longer be read.
    /// </summary>
    [Fact]
    public void Package_info_is_cached_once_it_has_a_game_id()
    {
        QuonSDK sdk = QuonSDK.Instance;
        // None of these texts holds an object, so the result is null, and nothing is cached.
        foreach (string text in (string[])["", "null", "[]", "no json"])
        {
            Sdk.Answers["getPackageInfo"] = text;
            Assert.Null(sdk.GetPackageInfo());
        }

        // With game id 0 the info is returned but not kept, which is why the next answer is seen.
        // The unknown key "more" in that answer is ignored.
        Sdk.Answers["getPackageInfo"] = """{"gameId":0,"channel":"early"}""";
        Assert.Equal("early", sdk.GetPackageInfo()!.channel);
        Sdk.Answers["getPackageInfo"] = """{"gameId":7,"env":1,"region":"","channel":"dev","pkgId":"p","more":{}}""";
        Assert.Equal("KXPackageInfo{gameId=7, env=1, region=, channel=dev, pkgId=p}", sdk.GetPackageInfo()!.ToString());
        // Drops the calls made so far, so that the check at the end sees only the access after
        // caching.
        Sdk.Take();
        Assert.Equal(7, sdk.GetPackageInfo()!.gameId);
        Assert.Empty(Sdk.Take());
    }

    [Fact]
    public void Synchronous_results_are_parsed_or_fall_back_to_empty_values()
    {
        QuonSDK sdk = QuonSDK.Instance;
        // No answer is set yet, and the result is an empty dictionary; the JSON text null, in
        // contrast, gives null.
        Assert.Empty(sdk.GetReportBaseAttributes(KXReportType.BI)!);
        Sdk.Answers["getSyncBaseAttributes"] = "null";
        Assert.Null(sdk.GetReportBaseAttributes(KXReportType.BI));
        // Neither text is an object, and both give region data with an empty code and false, so
        // callers get no null here.
        foreach (string text in (string[])["", "[1]"])
        {
            Sdk.Answers["getPrivacyRegionData"] = text;
            Assert.Equal("KXRegionData{regionCode=, isEuropeanUnion=False}", sdk.GetPrivacyRegionData().ToString());
        }

        Sdk.Answers["getPrivacyRegionData"] = """{"regionCode":"DE","isEuropeanUnion":true}""";
        Assert.Equal("KXRegionData{regionCode=DE, isEuropeanUnion=True}", sdk.GetPrivacyRegionData().ToString());
        Sdk.Answers["getNotificationChannelIds"] = """["a",1]""";
        // Channel ids that are numbers are turned into text, so 1 is returned as "1".
        Assert.Equal(["a", "1"], sdk.GetNotificationChannelIds());
        Sdk.Answers["getSdkPluginVersions"] = """{"a":"1","b":2}""";
        // Here a number is not converted: the key "b" stays, with null as its version.
        Assert.Equal(new Dictionary<string, string?> { ["a"] = "1", ["b"] = null }, sdk.GetSdkPluginVersions());
    }

    [Fact]
    public void A_missing_native_class_throws_on_every_access()
    {
        Sdk.Answers["setSceneObjectName"] = null;
        // Takes the place of the recorder that the fixture registered under the same class name.
        // Creating the class now fails, as on a device where it is absent.
        Engine.Native.NativeSide.Register("com.quon.sdk.stage.StageBridge", () => throw new InvalidOperationException("not installed"));
        Assert.Throws<Engine.Native.NativeException>(() => QuonSDK.Instance);
        // The second access must fail like the first; a failed attempt must not leave a half-built
        // instance behind to be returned. Assert.Throws wants exactly NativeException, so the
        // inner InvalidOperationException must not come through unwrapped.
        Assert.Throws<Engine.Native.NativeException>(() => QuonSDK.Instance);
    }
}
