using Plugins.ORVKStageMailSDK;
using Services.Mail;

namespace ClientKit.Tests.MailStore;

public sealed class ChangeTests : StoreFixture
{
    [Theory]
    [InlineData(0, "m2,m1")]
    [InlineData(1, "m1")]
    [InlineData(2, "m2")]
    public void A_read_mark_covers_the_unread_mails_of_its_scope(int scope, string expected)
    {
        Mailbox.Fill(3, (mail, i) => mail with { MailType = i, ReadStatus = i == 0 });
        StartStore();
        var events = new EventLog(CustomEventType.OnNotifyGameMarkAsRead);

        ORVKMailData[] mails = Update(() => Store.markAsRead(scope, [0, 1], ["m0", "m2", "unknown"]));
        Assert.Equal(expected.Split(','), Ids(mails));
        Assert.All(mails, mail => Assert.True(mail.readStatus && Mailbox.Find(mail.mailId)!.ReadStatus));
        Assert.Equal("1", (string?)LastBody("update-read-status")["status"]);
        Assert.IsType<MailResultCmdMarkAsReadReceiveData>(Assert.Single(events.Data));
        PumpUntil(Counted);
        Assert.Equal(2 - mails.Length, Game.Arguments<ORVKMailUnreadInfo>(Counted)[0].unreadCount);
    }

    [Fact]
    public void A_read_mark_outlasts_an_outage_and_needs_no_data_in_the_reply()
    {
        Mailbox.Fill(1);
        StartStore();
        Store.mHttpClient!.RetryPause = TimeSpan.FromMilliseconds(10);
        Service.Traffic["update-read-status"].Status = 503;
        Store.markAsRead(0, null, null);
        PumpUntil(() => Requests("update-read-status").Count > 7);

        Service.Traffic["update-read-status"].Answer = """{"retCode":"succ"}""";
        Assert.True(Update(() => Service.Traffic["update-read-status"].Status = null).Single().readStatus);
        Assert.Single(Requests("update-read-status").DistinctBy(call => call.Body));
    }

    [Fact]
    public void A_delete_spares_locking_mails_and_removes_what_the_service_reports()
    {
        Mailbox.Fill(4, (mail, i) => mail with { ReadStatus = i > 0 });
        StartStore();
        Service.Traffic["update-lock-status"].Hold();
        Service.Traffic["update-del-status"].Answer = """{"retCode":"succ","data":{"delSuccList":["m3"]}}""";
        Store.lockMail(["m1"], isUnlock: false);
        // A lock that starts after the delete skips the mail and ends at once.
        PumpUntil(() => Requests("update-lock-status").Count == 1);

        ORVKMailData deleted = Update(() => Store.DeleteMail(0, null, null, excludeUnread: true, excludeLocked: true, excludeReward: true)).Single();
        Assert.Equal("""{"mailIdList":["m3","m2"]}""", LastParam("update-del-status"));
        Assert.Equal(("m3", true), (deleted.mailId, deleted.isDel));
        Assert.Equal(["m2", "m1", "m0"], Ids(Database.getMailList()));
    }

    [Fact]
    public void Locks_and_orders_are_sent_only_for_mails_that_change()
    {
        Mailbox.Fill(2, (mail, i) => mail with { IsLock = i == 0, Order = (byte)i });
        StartStore();

        Assert.Equal([true, true], Update(() => Store.lockMail(["m0", "m1"], isUnlock: false)).Select(mail => mail.isLock));
        Assert.Equal("""{"mailIdList":["m1"],"status":"1"}""", LastParam("update-lock-status"));
        Assert.False(Update(() => Store.lockMail(["m0"], isUnlock: true)).Single().isLock);
        Assert.False(Mailbox.Find("m0")!.IsLock);

        Assert.Equal(3, Update(() => Sdk.UpdateMailOrder(new() { ["m0"] = 3, ["m1"] = 1, ["unknown"] = 2 })).Single().order);
        Assert.Equal("""{"m0":3}""", LastParam("update-order-value"));
        Finish(() => Sdk.UpdateMailOrder(new() { ["m0"] = 3 }));
        Assert.Single(Requests("update-order-value"));
    }

    [Theory]
    [InlineData(MailService.Refusal)]
    [InlineData("""{"retCode":"refused","data":{"delSuccList":["m1"]}}""")]
    [InlineData("no JSON")]
    [InlineData("")]
    public void A_refused_or_unreadable_reply_changes_nothing_and_releases_every_mark(string reply)
    {
        Mailbox.Fill(2, (mail, _) => mail with { StatisticData = new MailStatistics("poll", 1, long.MaxValue) });
        StartStore();
        string before = MailJson.Write(Database.getMailList());
        string[] commands =
        [
            "update-read-status", "update-del-status", "update-lock-status", "reply-statistic-mail", "get-statistic-info", "update-order-value",
            "send-user-mail", "send-statistic-mail",
        ];
        Array.ForEach(commands, command => Service.Traffic[command].Answer = reply);

        for (int round = 1; round <= 2; round++)
        {
            Store.markAsRead(2, null, ["m0"]);
            Store.DeleteMail(2, null, ["m1"], excludeUnread: false, excludeLocked: false, excludeReward: false);
            Store.lockMail(["m0"], isUnlock: false);
            Store.StatisticsMailReply("m0", "A");
            Store.GetMailStatisticInfo("m0");
            Sdk.UpdateMailOrder(new() { ["m0"] = 1 });
            Sdk.sendMail(Role, [7], null, "", "", 1, 1, "", 0, "");
            Finish(() => Sdk.SendStatisticsMail(Role, [7], null, "", "", 1, 60, "", 0, ""));
            PumpUntil(() => commands.All(command => Requests(command).Count == round));
        }

        Assert.Equal(before, MailJson.Write(Database.getMailList()));
        Assert.All(Game.Methods, name => Assert.Equal(Counted, name));
    }

    [Fact]
    public void Each_copy_of_a_sent_mail_is_reported()
    {
        StartStore();
        Sdk.sendMail(Role, [7], ["flag"], "title", "text", 3, count: 0, "data", 99, "v1");
        Sdk.sendMail(Role, [7], ["flag"], "title", "text", 3, count: 3, "data", 99, "v1");
        Sdk.sendMail(Role, [8], null, "in flight", "", 3, count: 1, "", 0, "");
        PumpUntil("notifyGameSendMail", 3);

        Assert.Equal(3, Service.Mailbox(7).Mails.Count(mail => mail is { Title: "title", Content: "text", MailType: 3, Userdata: "data", Version: "v1" }));
        Assert.Empty(Service.Mailbox(8).Mails);
        Assert.All(Game.Arguments<ORVKMailSendResult>("notifyGameSendMail"), sent => Assert.True(sent is { result: true, lifetime: 99, content: "text" }));
    }

    [Fact]
    public void A_poll_is_sent_answered_counted_and_leaves_the_top_order_when_it_ends()
    {
        StartStore();
        Assert.Equal(long.MaxValue, Store.GetNextCheckStatisticsTime());
        ORVKMailSendResult sent = Result<ORVKMailSendResult>("notifyGameSendMail",
            () => Sdk.SendStatisticsMail(1, [Role], ["flag"], "title", "text", 3, statisticsTime: 3600, "data", lifetime: 5, "v1"));
        Assert.Equal((864000, 3600, "title"), (sent.lifetime, sent.statisticsTime, sent.title));

        string id = Mailbox.Mails[0].MailId;
        long timeout = Update(() => PushIds(id))[0].statisticData!.timeout;
        Assert.Equal(timeout, Store.GetNextCheckStatisticsTime());
        Assert.Equal("A", Update(() => Store.StatisticsMailReply(id, "A"))[0].statisticData!.reply);
        Assert.Equal("A", Database.getMailInfoById(id)!.statisticData!.reply);
        Assert.Equal("1", Result<ORVKStatisticsMessage>("notifyGameMailStatisticsMessage", () => Store.GetMailStatisticInfo(id)).statisticData!["A"]);

        Assert.Equal(0, Update(() => TimeHelper.SetClientNowUTC(timeout + 1))[0].order);
        Finish(() => Store.StatisticsMailReply(id, "B"));
        Assert.Single(Requests("reply-statistic-mail"));
        Assert.True(Logged("统计已经结束"));
    }

    [Fact]
    public void A_failed_scan_is_repeated_ten_seconds_later()
    {
        Mailbox.Fill(1);
        StartStore();
        Sql("update Mail set topOrder = 1, statisticsData = '{'");
        Store.setNextCheckStatisticsTime(0);
        long start = TimeHelper.ClientNowUTC();

        Finish(Store.CheckStatisticsTimeout);
        Assert.InRange(Store.GetNextCheckStatisticsTime(), start + 10_000, TimeHelper.ClientNowUTC() + 10_000);
        Assert.True(Logged("MailController:HandleStatisticsTimeout-err:"));
    }

    [Fact]
    public void A_lock_that_leaves_out_a_mail_does_not_show_it_as_locked()
    {
        Mailbox.Fill(2);
        StartStore();
        Service.Traffic["update-del-status"].Hold();
        Service.Traffic["update-del-status"].Answer = MailService.Refusal;
        Store.DeleteMail(2, null, ["m0"], excludeUnread: false, excludeLocked: false, excludeReward: false);
        PumpUntil(() => Requests("update-del-status").Count == 1);
        Update(() => Store.lockMail(["m0", "m1"], isUnlock: false));
        Finish(Service.Traffic["update-del-status"].Release);

        Assert.Equal(Mailbox.Mails.Select(mail => mail.IsLock), Database.getMailList().Select(mail => mail.isLock));
    }

    [Theory]
    [InlineData(256)]
    [InlineData(-1)]
    public void An_order_out_of_range_does_not_hide_the_mail(int order)
    {
        Mailbox.Fill(1);
        StartStore();
        Service.Traffic["update-order-value"].Answer = """{"retCode":"succ"}""";
        Finish(() => Sdk.UpdateMailOrder(new() { ["m0"] = order }));

        Assert.Equal(["m0"], PageIds());
    }

    [Fact]
    public void A_poll_that_has_ended_leaves_the_top_order_even_if_the_first_try_fails()
    {
        Mailbox.Fill(1, (mail, _) => mail with { Order = 1, StatisticData = new MailStatistics("poll", 1, Timeout: 1) });
        Service.Traffic["update-order-value"].Answer = MailService.Refusal;
        StartStore();
        PumpUntil(() => Requests("update-order-value").Count == 1);
        Finish(() => Service.Traffic["update-order-value"].Answer = null);
        Finish(() => TimeHelper.SetClientNowUTC(TimeHelper.ClientNowUTC() + 2 * MailController.mCheckStatisticsMinInterval));

        Assert.Equal(0, Database.getMailInfoById("m0")!.order);
    }
}
