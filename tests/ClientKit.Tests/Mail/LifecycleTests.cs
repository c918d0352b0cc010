/*
 * Drives the mail SDK through init, login, destroy and app end against local services, with
 * FakeLink playing the native side. Init only begins start-up, while Start also waits for its end
 * and clears the recorded calls. What the SDK has to tell the game waits in a queue until
 * PumpUntil steps frames and drains it, so an assertion on Game holds only after pumping. Link
 * switches and Link.Configuration have to be set before Init, because the link reads them inside
 * "initSDK"; Service.Traffic fails or holds single requests to open the gaps in which a late reply
 * can arrive.
 */
using Engine.Application;
using Package.Runtime.MiniRunTime;
using Plugins.ORVKStageMailSDK;
using HttpHelper = Plugins.OrvkUtilSDK.HttpHelper;

namespace ClientKit.Tests.Mail;

public sealed class LifecycleTests : MailFixture
{
    [Theory]
    [InlineData("CallingThread")]
    [InlineData("OwnThread")]
    [InlineData("EngineMessage")]
    public void Start_up_runs_over_the_link_and_commands_are_dropped_until_it_ends(string route)
    {
        Link.Via = Enum.Parse<FakeLink.Route>(route);
        var finished = new EventLog(CustomEventType.OnTifySDKInitFinish);
        // Neither this command nor the one during start-up may be kept for later: the
        // Assert.Single on "get-updated-mail-list" below covers the whole test, so only
        // "afterwards" can have been sent.
        Sdk.GetMailData(["before init"]);
        Init();
        Sdk.GetMailData(["during start-up"]);
        PumpUntil("notifyFinishMailSDKInit");

        // The values are those MailFixture.Init passes. The role id 42 has to travel as a string,
        // since FakeLink reads "userId" with a string cast that throws on a JSON number.
        Assert.Equal(["""{"appId":"quon","serverId":7,"userId":"42","deviceId":"device","serverType":2,"areaType":1,"domainType":1}"""], Link.Inits);
        Assert.Equal(["notifyStartMailSDKInit", "notifyFinishMailSDKInit"], Game.Methods);
        Assert.Equal([true], finished.Data);
        Assert.Equal("zh_TW", MailControllerMini.getInstance().userLanguage);

        Sdk.GetMailData(["afterwards"]);
        PumpUntil("onGetMailData");
        Assert.Contains("afterwards", Assert.Single(Requests("get-updated-mail-list")).Body);
        Assert.Empty(Errors);
    }

    [Fact]
    public void A_failed_start_up_request_still_finishes_and_a_reconnect_does_not_finish_twice()
    {
        var finished = new EventLog(CustomEventType.OnTifySDKInitFinish);
        Service.Traffic["get-red-point"].Status = 500;
        Init();
        PumpUntil("notifyFinishMailSDKInit");
        Assert.Contains("MailController:InitMail-err:", Assert.Single(Errors));

        // The service answers normally again, and the bare login repeats start-up. The wait is on
        // the event, not on "notifyFinishMailSDKInit", because the game is told of the finish only
        // once: two starts, one finish, and event data false, then true.
        Service.Traffic["get-red-point"].Status = null;
        Link.LogIn();
        PumpUntil(() => finished.Data.Count == 2);
        Assert.Equal([false, true], finished.Data);
        Assert.Equal(["notifyStartMailSDKInit", "notifyFinishMailSDKInit", "notifyStartMailSDKInit"], Game.Methods);
    }

    [Fact]
    public void A_disabled_sdk_ignores_logins_and_pushes_until_the_next_configuration()
    {
        Link.Configuration["disableSDK"] = 1;
        Init();
        Link.Push(NewMail("a"));
        Link.Push("""{"type":"mail","event":"redPointCount","param":{"unreadSum":1}}""");
        // Three frames and a drained queue give a wrongly accepted login or push the chance to
        // show up before the check for no calls.
        Host.Step(1, frames: 3);
        Sdk.notifyQueue();
        Assert.Empty(Game.Calls);
        Assert.True(Logged("Mail sdk ISDisable!"));

        // An init on top of a running one is ignored, so the SDK is destroyed before the new
        // configuration can take effect. The single "get-red-point" at the end also proves that
        // the disabled phase sent none.
        Sdk.destroyMailSDK();
        Link.Configuration.Remove("disableSDK");
        Start();
        Assert.Single(Requests("get-red-point"));
    }

    [Fact]
    public void Init_writes_the_debug_file_and_a_second_init_changes_nothing()
    {
        CallRecorder first = Init(config: new ORVKMailGameConfig { needContent = true });
        // Game now refers to the second recorder, so the wait below counts the first one's calls:
        // start and finish. The different role and the empty game config would show in the debug
        // file if this init had any effect.
        CallRecorder second = Init(roleId: 43, config: new ORVKMailGameConfig());
        PumpUntil(() => first.Calls.Count == 2);

        Assert.Empty(second.Calls);
        Assert.True(ConfigManager.getGameConfig().needContent);
        int version = Plugins.ORVKCommonDataSDK.CommonDataSDK.GetSDKVersion().mailSdkVersion;
        Assert.Equal($$"""
            {"mailSDKVersion":"{{version}}","appId":"quon","deviceId":"device","serverId":7,"serverType":2,"roleId":42,"allianceId":"wolves","allianceRank":3,
            "cityLevel":4,"lordLevel":5,"userLanguage":"ZH_TW","userExtra":"extra","gameConfig":"{\"needContent\":true}"}
            """.ReplaceLineEndings(""), File.ReadAllText(Kit.Persistent + "/DebugSDKLog/DebugSDKLogMail.txt"));
    }

    [Fact]
    public void After_a_failed_init_another_player_can_start()
    {
        // The exception leaves gameCallSdk before the link has stored the user or answered. No
        // destroy follows, so the failed init itself has to leave the SDK ready for role 6.
        Link.BeforeSwitch = static () => throw new InvalidOperationException("The native side is not ready.");
        Assert.ThrowsAny<Exception>(() => Init(roleId: 5));
        Link.BeforeSwitch = null;
        Assert.False(Sdk.IsInited());
        Start(roleId: 6);
        Assert.Equal("6", Plugins.ORVKCommonDataSDK.CommonDataSDK.UserId);
    }

    [Fact]
    public void Late_replies_and_pushes_for_one_player_never_reach_the_next()
    {
        Start();
        CallRecorder previous = Game;
        // With the first of two copies held at the service, the second is still to be sent when
        // the SDK is destroyed. One request at the end shows that it was dropped.
        Service.Traffic["send-user-mail"].Hold();
        Sdk.sendMailV1(Role, [1], null, "title", "", 1, count: 2, "", 0, "", "");
        PumpUntil(() => Requests("send-user-mail").Count == 1);
        // Nothing pumps between this push and the destroy, so the mail is still on its way to the
        // game when the player leaves. The observer fetched next is likewise used only after the
        // change of player.
        Link.Push(NewMail("queued"));
        ORVKMailNotificationObserverWrapper heldByTheLinkThread = Sdk.getObserver()!;

        Sdk.destroyMailSDK();
        Link.Push(NewMail("to the old receiver"));
        // This runs before the link stores the new proxy, so the three calls go out through the
        // old one. If they counted for the new player, "disableSDK" would stop the start-up of
        // role 43.
        Link.BeforeRegistration = () =>
        {
            Link.Call(FakeLink.Config, """{"disableSDK":1}""");
            Link.LogIn();
            Link.Push(NewMail("after a login of the old connection"));
        };
        Link.BeforeSwitch = () => Link.Push(NewMail("to the new receiver"));
        Init(roleId: 43);
        heldByTheLinkThread.notifyGameResetTimeMarks();
        PumpUntil("notifyFinishMailSDKInit");
        Service.Traffic["send-user-mail"].Release();
        // The copy that was on the network is still delivered.
        PumpUntil(() => Service.Mailbox(1).Mails.Count == 1);
        Drain();

        Assert.Empty(previous.Calls);
        // Drain has removed the start notifications, so the finish is the only call left; any push
        // from above would appear beside it.
        Assert.Equal(["notifyFinishMailSDKInit"], Game.Methods);
        Assert.Single(Requests("send-user-mail"));
    }

    [Fact]
    public void A_late_start_up_reply_does_not_finish_the_next_players_start_up()
    {
        Service.Traffic["get-red-point"].Hold();
        Init();
        PumpUntil(() => Requests("get-red-point").Count == 1);
        Sdk.destroyMailSDK();
        // Without an answer to "initSDK", the released reply of the first player is the only thing
        // that could finish this start-up.
        Link.AnswersInit = false;
        Init(roleId: 43);
        Service.Traffic["get-red-point"].Release();
        PumpUntil(() => Logged("HandleTaskFuncAsync-----exit"));
        Host.Step();
        Assert.False(MailControllerMini.getInstance().isInited);

        // A login without a configuration goes on with the settings that are there.
        Link.LogIn();
        PumpUntil("notifyFinishMailSDKInit");
    }

    [Fact]
    public void A_command_that_waits_for_a_slot_is_not_sent_after_the_destroy()
    {
        Start();
        // A full counter makes the delete command wait for a slot. It is reset only after the
        // destroy, so a command that survived would be sent during the next Start; a final count
        // of 0 shows that the dropped one did not change the counter either.
        HttpHelper.CURR_HTTP_COUNT = HttpHelper.MAX_HTTP_COUNT;
        Sdk.deleteMailIds(["m0"]);
        Host.Step(0.06f, frames: 3);
        Sdk.destroyMailSDK();
        HttpHelper.CURR_HTTP_COUNT = 0;
        Start(roleId: 43);

        Assert.Empty(Requests("update-del-status"));
        Assert.Equal(0, HttpHelper.CURR_HTTP_COUNT);
        Assert.Empty(Errors);
    }

    [Fact]
    public void The_end_of_the_app_flushes_the_log_and_resets_the_sdk()
    {
        Link.Configuration["pullCountPerTimes"] = 5;
        Start();
        Sdk.HandleDebugLogShow(bShow: false);
        // The held request is still open when the app ends, so its slot has to be given back by
        // the reset, not by a reply. The count of 0 at the end checks this.
        Service.Traffic["get-mail-content"].Hold();
        Sdk.GetMailContent(["m0"]);
        PumpUntil(() => Requests("get-mail-content").Count == 1);
        ORVKMailSDKLog.Log("last words");
        Kit.Restart();

        Assert.Contains("last words", File.ReadAllText(Assert.Single(Directory.GetFiles(Kit.Persistent + "/42s.mail.cache"))));
        Assert.False(Sdk.IsInited());
        Assert.True(ORVKMailSDKLog.DEBUG);
        Assert.Equal(1000, ConfigManager.getConfig().pullCountPerTimes);
        // The link registers with the running host, so the host that follows the restart needs a
        // new one.
        _ = new FakeLink(Kit.Services);
        Start();
        Assert.Equal(0, HttpHelper.CURR_HTTP_COUNT);
    }

    [Fact]
    public void The_secret_is_in_no_file_and_no_console_line()
    {
        // Both log settings are opened up so that the connection's lines are part of the search,
        // and the engine message route carries the configuration as message text.
        Plugins.ORVKStageWebSocketSDK.ORVKWebsocketSDKLog.SetLogLevel(Plugins.ORVKStageWebSocketSDK.ELogLevel.LOG);
        Plugins.ORVKStageWebSocketSDK.ORVKWebsocketSDKLog.SetConsoleLog(true);
        string secret = Kit.Services.Keys.ApiSecret;
        Link.Via = FakeLink.Route.EngineMessage;
        Start();
        Sdk.QueryMailList([1], needMailContent: false, -1, 0, 1, "", filterLockMail: false);
        Drain();
        // Without the comma the flat parser takes the secret for the number.
        ConfigManager.ParseMailConfig($$"""{"disableSDK":1 "serverApiSecret":"{{secret}}"}""");
        Assert.Contains(Host.Entries, entry => entry.Kind == LogKind.Error);
        Kit.Restart();

        Assert.DoesNotContain(Kit.Log, line => line.Contains(secret));
        Assert.All(Directory.GetFiles(Kit.Persistent, "*", SearchOption.AllDirectories), file => Assert.DoesNotContain(secret, File.ReadAllText(file)));
    }
}
