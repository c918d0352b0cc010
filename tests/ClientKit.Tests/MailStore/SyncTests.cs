/*
 * Runs the mail store against a simulated mail service and checks what its local database holds
 * after a first sync, a reconnect, a clearing and a change of role. A test fills Mailbox, the
 * mails on the service's side, then calls StartStore, or InitStore and PumpUntil when it has to
 * act during start-up. Service.Traffic holds or replaces the reply to one command, so a fault must
 * be set before the step that sends the request. Results are read from the database, the recorded
 * requests and game calls, or the log.
 */
using System.Text.Json.Nodes;
using ClientKit.Tests.Mail;
using Engine.Application;
using Plugins.ORVKStageMailSDK;
using Services.Mail;

namespace ClientKit.Tests.MailStore;

public sealed class SyncTests : StoreFixture
{
    private const string Good = """{"mailId":"good","updateTime":1}""";

    [Theory]
    [InlineData(true)]
    [InlineData(false)]
    public void An_emptied_database_stays_empty_if_the_store_is_closed_at_once(bool isClosedByGame)
    {
        Mailbox.Fill(2);
        StartStore();
        // With the list of times held back, the new sync cannot refill the table before the store
        // closes, so rows found afterwards would be ones that the clearing left behind.
        Service.Traffic["get-mail-time"].Hold();
        Sdk.clearDBAndUpdate();
        if (isClosedByGame)
            Sdk.destroyMailSDK();
        else
            Host.Dispose();
        Assert.Empty(Sql("select MailId from Mail"));
    }

    [Fact]
    public void The_first_sync_stores_the_mailbox_in_growing_batches_and_the_second_writes_nothing()
    {
        Link.Configuration["pullCountPerTimes"] = 100;
        Mailbox.Fill(1400);
        InitStore();
        PumpUntil(Counted);

        Assert.Equal(1400, Game.Arguments<ORVKMailUnreadInfo>(Counted)[0].mailTypeMap![1]);
        // The three requests ask for 1300 mails: 500, then half as many again, then the remaining
        // 50. The other 100 of the 1400 come with the reply to get-mail-init.
        Assert.Equal([500, 750, 50], Requests(UpdatedList).Select(call => JsonNode.Parse(call.Body)!["param"]!["mailIdArray"]!.AsArray().Count));
        Assert.Equal(Mailbox.Mails[0].CreateTime, Store._sendGameMaxCreatTime);

        byte[] before = ReadDatabaseFile();
        Reconnect();
        Assert.Equal(before, ReadDatabaseFile());
        Assert.Equal(3, Requests(UpdatedList).Count);
        Assert.True(Logged("On connected,initMail()") && Logged("On Reconnected,initMail()"));
    }

    [Fact]
    public void A_reconnect_deletes_updates_and_hands_over_the_mails_that_came_offline()
    {
        Mailbox.Fill(4);
        StartStore();
        Mailbox.Remove("m0");
        Mailbox.Change("m2", mail => mail with { Title = "changed" });
        Mailbox.Add(new MailRecord { MailId = "first" });
        Mailbox.Add(new MailRecord { MailId = "second" });

        // Mails new to the database are handed over, the later one first. The changed m2 is
        // updated in place and the removed m0 just disappears, so neither is in the notification.
        Assert.Equal(["second", "first"], Ids(Update(Link.LogIn)));
        Assert.Equal(["second", "first", "m3", "m2", "m1"], Ids(Database.getMailList()));
        Assert.Equal("changed", Database.getMailInfoById("m2")!.title);
    }

    [Fact]
    public void Only_a_reply_with_an_empty_map_deletes_the_mailbox()
    {
        Mailbox.Fill(2);
        StartStore();
        Mailbox.Clear();
        // The first reply lacks the data, the second lacks the map, the third is a refusal and the
        // last cannot be parsed. Taking one of them for an empty mailbox would wipe both mails.
        foreach (string reply in (string[])["""{"retCode":"succ"}""", """{"retCode":"succ","data":{}}""", MailService.Refusal, "no JSON"])
        {
            Service.Traffic["get-mail-time"].Answer = reply;
            Reconnect();
            Assert.Equal(2, Database.getMailList().Count);
        }

        Service.Traffic["get-mail-time"].Answer = null;
        Reconnect();
        Assert.Empty(Database.getMailList());
    }

    [Fact]
    public void An_unreadable_entry_in_the_list_of_times_does_not_delete_its_mail()
    {
        Mailbox.Fill(2);
        StartStore();
        // The entry for m1 is a string where an object belongs. Its id is still listed, so m1 must
        // not count as removed from the service.
        Service.Traffic["get-mail-time"].Answer = """{"retCode":"succ","data":{"mailIdTimeMap":{"m0":{"createTime":1,"updateTime":1},"m1":"?"}}}""";
        Reconnect();
        Assert.Equal(2, Database.getMailList().Count);
    }

    [Fact]
    public void A_mail_that_is_pushed_during_a_sync_is_not_deleted()
    {
        StartStore();
        Service.Traffic["get-mail-time"].Hold();
        Store.OnLoginSuccess();
        // The first request belongs to StartStore, so a count of 2 shows that the login's sync is
        // under way before the mail is pushed.
        PumpUntil(() => Requests("get-mail-time").Count == 2);
        Update(() => PushToStore(NewMail("pushed")));

        Service.Traffic["get-mail-time"].Release();
        PumpUntil(() => Logged("on reconnected!"));
        Assert.Equal(["pushed"], Ids(Database.getMailList()));
    }

    /// <summary>
    /// With no data in the reply to get-mail-init, all 102 mails are fetched through the list. If
    /// the list is refused instead, the 100 that came with get-mail-init stay and 2 are missing.
    /// </summary>
    [Theory]
    [InlineData("get-mail-init", """{"retCode":"succ"}""", 102)]
    [InlineData("get-mail-init", MailService.Refusal, 0)]
    [InlineData("get-mail-init", "no JSON", 0)]
    [InlineData("get-updated-mail-list", MailService.Refusal, 100)]
    public void Start_up_ends_whatever_the_service_answers(string command, string reply, int stored)
    {
        Mailbox.Fill(102);
        Service.Traffic[command].Answer = reply;
        StartStore();
        Assert.Equal(stored, Database.getMailList().Count);
    }

    [Fact]
    public void Clearing_the_database_syncs_again_and_is_refused_during_start_up()
    {
        Mailbox.Fill(2);
        InitStore();
        Sdk.clearDBAndUpdate();
        Assert.True(Logged("MailController:clearDBAndUpdate error for mailSDK initing"));
        PumpUntil(Counted);

        // The damaged titles would survive a sync that kept the rows, so the right titles at the
        // end prove that the mails were fetched anew.
        Sql("update Mail set Title = 'damaged'");
        Service.Traffic["get-mail-time"].Hold();
        Sdk.clearDBAndUpdate();
        Assert.Empty(Database.getMailList());
        Service.Traffic["get-mail-time"].Release();
        PumpUntil(() => Logged("on reconnected!"));
        Assert.Equal(["Title 1", "Title 0"], Database.getMailList().Select(mail => mail.title));
    }

    [Fact]
    public void The_store_stays_off_unless_it_is_wanted_and_enabled_by_the_configuration()
    {
        Start();
        Sdk.sendMail(Role, [1], null, "", "", 1, 1, "", 0, "");
        Assert.Null(Store.mHttpClient);
        Assert.True(Logged("sendMailToPlayer stop : CheckMailSDKEnable"));
        Sdk.destroyMailSDK();

        Link.Configuration["disableSDK"] = 1;
        InitStore();
        Assert.Null(Store.mDBManager);
        Sdk.notifyQueue();
        Assert.Empty(Game.Calls);
    }

    [Fact]
    public void A_login_that_overtakes_the_configuration_is_not_lost()
    {
        Mailbox.Fill(1);
        // The link withholds the configuration, so that the test can log in first and deliver it
        // by hand afterwards.
        Link.AnswersInit = false;
        InitStore();
        Link.LogIn();
        Link.Call(FakeLink.Config, Link.Configuration.ToJsonString());
        PumpUntil(Store.GetInited);
        Assert.Single(Database.getMailList());
    }

    [Fact]
    public void The_next_role_gets_nothing_of_the_previous_one()
    {
        Mailbox.Fill(3);
        Service.Mailbox(7).Add(new MailRecord { MailId = "own" });
        StartStore();
        Result<ORVKMailListInfo>(Paged, () => Sdk.queryMailListBeforeTimeMarks([1], 9, "", bGetTopOrderMail: false));
        Service.Traffic["update-read-status"].Hold();
        Store.markAsRead(0, null, null);
        PumpUntil(() => Requests("update-read-status").Count == 1);

        // The result is posted, but no frame runs before the change of role.
        int reads = TimesLogged("queryMailDetailInfo--mailRoleId");
        Sdk.queryMailDetailInfo("m0", 0);
        // Waits for the log line without PumpUntil, because a frame would deliver the detail to
        // the old role and leave nothing to test.
        Assert.True(SpinWait.SpinUntil(() => TimesLogged("queryMailDetailInfo--mailRoleId") > reads, TimeSpan.FromSeconds(Waiting.Timeout)));
        Sdk.destroyMailSDK();
        Link.BeforeSwitch = () => Link.Push(NewMail("late"));
        InitStore(7);
        PumpUntil(Counted);

        Assert.DoesNotContain(Game.Methods, name => name is "notifyGameMailDetailInfo" or Updated);
        Assert.Null(Store.mReadMailOp);
        Assert.Equal(["own"], Ids(Result<ORVKMailListInfo>(Paged, () => Sdk.queryMailListBeforeTimeMarks([1], 9, "", bGetTopOrderMail: false)).mailList![1]));
        Assert.Equal(["own"], Ids(Database.getMailList()));
    }

    /// <summary>
    /// 32 frames of 16 ms make 512 ms and pass the half second at which the clock moves, while 31
    /// make 496 ms and do not. A frame of 1/2048 s is exact in binary, so 1024 frames reach the
    /// half second precisely, and 2048 give two steps of 500 ms.
    /// </summary>
    [Theory]
    [InlineData(0.016f, 32, 512)]
    [InlineData(0.016f, 31, 0)]
    [InlineData(1f / 2048, 2048, 1000)]
    public void The_frame_timer_advances_the_mail_clock_in_steps(float frameSeconds, int frames, long advanced)
    {
        long start = TimeHelper.ClientNowUTC();
        Time.Scale = 2;
        for (int i = 0; i < frames; i++)
        {
            Host.Step(frameSeconds);
            Store.UpdateLogic();
        }

        // At scale 2 the clock kept to the plain frame seconds. At scale 0 even a full second adds
        // nothing, also not after the 31 frames that ended 4 ms short of a step.
        Time.Scale = 0;
        Host.Step(1);
        Store.UpdateLogic();
        Assert.Equal(advanced, TimeHelper.ClientNowUTC() - start);
    }

    [Fact]
    public void The_frame_timer_allocates_nothing_and_is_silent_while_disabled()
    {
        StartStore();
        // The frame time stays at 0.3 s for the calls that follow, so the 100 calls cover clock
        // steps as well as the frames between them.
        Host.Step(0.3f);
        Assert.Equal(0, Allocations.Of(Store.UpdateLogic, times: 100));
        Store.setEnable(enable: false);
        Assert.Equal(0, Allocations.Of(Store.UpdateLogic, times: 100));

        Sdk.queryLockedMailList(1);
        Assert.Equal(1, TimesLogged("MailController:MailSDK is disable!"));
    }

    [Fact]
    public void Clearing_the_database_does_not_bring_back_the_old_text_of_a_changed_mail()
    {
        string large = new('x', 1 << 20);
        Mailbox.Fill(1, (mail, _) => mail with { ContentId = "old", Content = large });
        StartStore();
        Assert.Equal(large, DetailOf("m0")!.content);
        Mailbox.Change("m0", mail => mail with { ContentId = "new", Content = "new text" });
        Sdk.clearDBAndUpdate();
        PumpUntil(() => Logged("on reconnected!"));

        Assert.Equal("new text", DetailOf("m0")!.content);
    }

    [Theory]
    [InlineData("get-mail-init", $$"""{"bad":{"mailId":"bad","order":300},"good":{{Good}}}""")]
    [InlineData("get-mail-init", $$"""{"bad":{"mailId":"bad","createTime":null},"good":{{Good}}}""")]
    [InlineData(UpdatedList, $$"""{"mailList":[{"mailId":"bad","order":300},{{Good}}]}""")]
    [InlineData(UpdatedList, $$"""{"mailList":[null,{{Good}}]}""")]
    public void An_unreadable_mail_does_not_keep_the_others_out_of_the_sync(string command, string data)
    {
        const int attempts = 5;
        Mailbox.Add(new MailRecord { MailId = "bad" });
        Mailbox.Add(new MailRecord { MailId = "good" });
        // A first reply without data sends the sync on to the list. In the rows that test
        // get-mail-init itself, the next line replaces this answer.
        Service.Traffic["get-mail-init"].Answer = """{"retCode":"succ"}""";
        Service.Traffic[command].Answer = $$"""{"retCode":"succ","data":{{data}}}""";
        InitStore();
        // Gives up after more than five requests, so a store that keeps retrying fails the
        // assertion below instead of running until the wait times out.
        PumpUntil(() => Store.GetInited() || Requests(command).Count > attempts);

        Assert.Contains("good", Ids(Database.getMailList()));
    }

    private byte[] ReadDatabaseFile()
    {
        // Sharing for reading and writing allows the file to be opened while the store still has
        // it open.
        using var file = new FileStream(DatabaseFile, FileMode.Open, FileAccess.Read, FileShare.ReadWrite);
        byte[] bytes = new byte[file.Length];
        file.ReadExactly(bytes);
        return bytes;
    }
}
