using Plugins.ORVKStageMailSDK;
using Services.Mail;

namespace ClientKit.Tests.MailStore;

public sealed class StorePushTests : StoreFixture
{
    private const string OldText = """{"retCode":"succ","data":{"old":"old text"}}""";

    [Fact]
    public void A_pushed_mail_reaches_the_game_from_both_clients_and_the_store_adds_its_content()
    {
        Link.ForwardsPushes = true;
        StartStore(needContent: true);
        Service.Deliver(Role, new MailRecord { MailId = "a", ContentId = "shared", Content = "text" }, new MailRecord { MailId = "b", Content = "inline" });
        PumpUntil(Updated, 2);

        Assert.Equal(["inline", "text"], Game.Arguments<ORVKMailUpdateResult>(Updated)[1].mailList!.Select(mail => mail.content));
        Assert.Equal("text", Database.getMailContent("a"));
        Assert.Equal(Mailbox.Find("b")!.CreateTime, Store._sendGameMaxCreatTime);
        PumpUntil(Counted);
    }

    [Fact]
    public void A_mail_with_an_empty_body_is_delivered_without_a_content_request()
    {
        StartStore(needContent: true);
        Assert.Equal(["empty"], Ids(Update(() => PushToStore(NewMail("empty")))));
        Assert.Equal("", Result<ORVKMailData>("notifyGameMailDetailInfo", () => Sdk.queryMailDetailInfo("empty", 0)).content);
        Assert.Empty(Requests(ContentList));
    }

    [Fact]
    public void A_mail_that_is_deleted_while_it_waits_for_its_content_does_not_come_back()
    {
        StartStore(needContent: true);
        Mailbox.Add(new MailRecord { MailId = "stuck" });
        Service.Traffic[ContentList].Hold();
        PushToStore("""{"type":"mail","event":"mail-new","param":[{"mailId":"stuck","contentId":"unknown"}]}""");
        PumpUntil(() => Requests(ContentList).Count == 1);
        Finish(() => Store.DeleteMail(2, null, ["stuck"], excludeUnread: false, excludeLocked: false, excludeReward: false));
        Service.Traffic[ContentList].Release();

        Update(() => PushToStore(NewMail("next")));
        Assert.Equal(["next"], Ids(Database.getMailList()));
    }

    [Fact]
    public void Pushed_ids_and_global_notices_are_fetched_with_their_contents()
    {
        StartStore(needContent: true);
        IReadOnlyList<MailRecord> mails = Mailbox.Fill(3, (mail, i) => mail with { ContentId = $"c{i}" });

        Assert.Equal("Content 0", Update(() => PushIds("m0")).Single().content);
        PushToStore("""{"type":"mail","event":"mail-global","s":1,"serverId":"unreadable"}""");
        ORVKMailData[] global = Update(() => PushToStore($$"""{"type":"mail","event":"mail-global","s":"{{mails[1].UpdateTime}}","serverId":"9"}"""));
        Assert.Equal(["Content 2", "Content 1"], global.Select(mail => mail.content));
        Assert.Equal(9, (int)LastBody(UpdatedList)["serverId"]!);
        Assert.Equal(3, Database.getMailList().Count);
        Assert.True(Logged("MailController:LoadNewGlobalMail-err:"));
    }

    [Theory]
    [InlineData(Role, 1)]
    [InlineData(7, 0)]
    public void A_push_waits_for_start_up_of_its_own_role(long nextRole, int stored)
    {
        OpenStore();
        var link = new Thread(() => PushToStore(NewMail("early")));
        link.Start();
        link.Join();
        Sdk.destroyMailSDK();
        Link.AnswersInit = true;
        StartStore(nextRole);

        PumpUntil(() => Store.mNewUpdateMailList.Count == 0);
        Assert.Equal(stored, Database.getMailList().Count);
    }

    [Fact]
    public void A_mail_that_changes_again_while_it_is_being_fetched_is_fetched_once_more()
    {
        Mailbox.Fill(1);
        StartStore();
        Service.Traffic[UpdatedList].Hold();
        PushIds("m0");
        PumpUntil(() => Requests(UpdatedList).Count == 1);
        PushIds("m0");
        Service.Traffic[UpdatedList].Release();

        PumpUntil(Updated, 2);
        Assert.True(Logged("onMailUpdate already add key : m0"));
    }

    [Fact]
    public void An_unreadable_reply_or_a_disabled_store_does_not_block_later_pushes()
    {
        Mailbox.Fill(1);
        StartStore();
        Service.Traffic[UpdatedList].Answer = "no JSON";
        PushIds("m0");
        Store.setEnable(enable: false);
        PumpUntil(() => Logged("MailController:MailSDK is disable!"));
        Store.setEnable(enable: true);

        Assert.Equal(["new"], Ids(Update(() => PushToStore(NewMail("new")))));
        Assert.Equal(["m0"], Ids(Update(() => Service.Traffic[UpdatedList].Answer = null)));
    }

    [Fact]
    public void Damaged_pushes_are_dropped_and_the_good_mails_in_them_are_kept()
    {
        StartStore();
        string[] events = ["mail-new", "mail-update", "mail-global"];
        foreach (string tail in (string[])["", ",\"param\":null", ",\"param\":7", ",\"param\":[null]", ",\"param\":[{\"mailId\":null}]", ",\"s\":{}", ",["])
            Array.ForEach(events, name => PushToStore($$"""{"type":"mail","event":"{{name}}"{{tail}}}"""));

        Assert.Equal(["good"], Ids(Update(() => PushToStore("""{"type":"mail","event":"mail-new","param":[null,{"mailId":"good","title":null}]}"""))));
    }

    [Fact]
    public void Passes_that_complete_nothing_back_off_until_a_push_comes()
    {
        var pending = new PendingMails();
        pending.TryAdd("stuck", new ORVKMailData { mailId = "stuck" });
        Assert.Equal([1, 2, 4, 8, 16, 32, 60, 60], Enumerable.Range(0, 8).Select(_ => FailedPass(pending)));

        pending.TryAdd("id", null);
        Assert.Equal(1, FailedPass(pending));
        Assert.True(pending.TryBeginPass());
        Assert.False(pending.TryBeginPass());
        Assert.Equal(["id", "stuck"], pending.TakeWork().Ids);
    }

    [Fact]
    public void A_reply_with_only_some_of_the_mails_deletes_none()
    {
        Mailbox.Fill(2);
        StartStore();
        Service.Traffic[UpdatedList].Answer = """{"retCode":"succ","data":{"mailList":[{"mailId":"m0"}]}}""";
        PushIds("m0", "m1");
        PumpUntil(Updated, 5);
        Assert.Equal(2, Database.getMailList().Count);
    }

    [Fact]
    public void A_pushed_mail_waits_for_its_content_even_if_the_service_does_not_list_it_yet()
    {
        StartStore(needContent: true);
        Service.Traffic[ContentList].Answer = """{"retCode":"succ","data":{}}""";
        PushToStore("""{"type":"mail","event":"mail-new","param":[{"mailId":"new","contentId":"late"}]}""");
        PumpUntil(() => Requests(ContentList).Count == 3);
        Service.Traffic[ContentList].Answer = """{"retCode":"succ","data":{"late":"text"}}""";
        PumpUntil(Updated);

        Assert.Equal("text", Game.Arguments<ORVKMailUpdateResult>(Updated)[0].mailList![0].content);
        Assert.Empty(Requests(UpdatedList));
    }

    [Fact]
    public void A_late_push_of_an_older_version_does_not_bring_its_text_back()
    {
        MailRecord mail = Mailbox.Fill(1, (mail, _) => mail with { ContentId = "new", Content = "new text" })[0];
        StartStore(needContent: true);
        Assert.Equal("new text", DetailOf("m0")!.content);

        Service.Traffic[ContentList].Answer = OldText;
        PushToStore($$"""{"type":"mail","event":"mail-new","param":[{"mailId":"m0","contentId":"old","updateTime":{{mail.UpdateTime - 1}}}]}""");
        WaitForPushes();
        Service.Traffic[ContentList].Answer = null;

        Assert.Equal("new text", DetailOf("m0")!.content);
    }

    [Fact]
    public void A_text_that_arrives_after_its_mail_has_changed_is_not_kept()
    {
        Mailbox.Fill(1, (mail, _) => mail with { ContentId = "old" });
        StartStore();
        Service.Traffic[ContentList].Answer = OldText;
        Service.Traffic[ContentList].Hold();
        Sdk.queryMailDetailInfo("m0", 0);
        PumpUntil(() => Requests(ContentList).Count == 1);
        Mailbox.Change("m0", mail => mail with { ContentId = "new", Content = "new text" });
        PushIds("m0");
        WaitForPushes();
        Service.Traffic[ContentList].Release();
        PumpUntil("notifyGameMailDetailInfo");
        Service.Traffic[ContentList].Answer = null;

        Assert.Equal("new text", DetailOf("m0")!.content);
    }

    [Fact]
    public void A_deleted_mail_does_not_come_back_with_an_update_that_was_on_its_way()
    {
        MailRecord mail = Mailbox.Fill(1)[0];
        StartStore();
        string update = $$"""{"mailId":"m0","mailType":1,"toRoleId":{{Role}},"updateTime":{{mail.UpdateTime}}}""";
        Service.Traffic[UpdatedList].Answer = $$$"""{"retCode":"succ","data":{"mailList":[{{{update}}}]}}""";
        Service.Traffic[UpdatedList].Hold();
        PushIds("m0");
        PumpUntil(() => Requests(UpdatedList).Count == 1);
        Finish(() => Store.DeleteMail(2, null, ["m0"], excludeUnread: false, excludeLocked: false, excludeReward: false));
        Service.Traffic[UpdatedList].Release();
        WaitForPushes();

        Assert.Empty(PageIds());
    }

    [Fact]
    public void The_newer_of_two_quick_pushes_of_a_mail_wins()
    {
        StartStore();
        Service.Pushed += (_, json) => PushToStore(json);
        Service.Deliver(Role, new MailRecord { MailId = "m", Title = "first" });
        Service.Deliver(Role, new MailRecord { MailId = "m", Title = "second" });
        WaitForPushes();

        Assert.Equal("second", DetailOf("m")!.title);
    }

    private static int FailedPass(PendingMails pending)
    {
        Assert.True(pending.TryBeginPass());
        pending.TakeWork();
        return pending.EndPass([]);
    }
}
