using Plugins.ORVKStageMailSDK;
using Services.Mail;

namespace ClientKit.Tests.MailStore;

public sealed class QueryTests : StoreFixture
{
    [Fact]
    public void Pages_go_back_in_time_behind_top_order_mails_that_come_once()
    {
        Mailbox.Fill(6, (mail, i) => mail with { Order = (byte)(i == 0 ? 1 : 0) });
        StartStore();

        ORVKMailListInfo first = Page(2);
        Assert.Equal("mark", first.mark);
        Assert.Equal(["m0", "m5", "m4"], Ids(first.mailList![1]));
        Assert.Empty(first.mailList[2]);
        Assert.Equal(["m3", "m2"], Ids(Page(2).mailList![1]));

        Result<object>("notifyGameResetTimeMarks", Sdk.resetTimeMarks);
        Assert.Equal(["m5", "m4"], Ids(Page(2).mailList![1]));
        Assert.Empty(Result<ORVKMailListInfo>("notifyGameTopOrderMailListMarks", () => Sdk.queryTopOrderMailListMarks([1], "")).mailList![1]);
    }

    [Fact]
    public void Missing_contents_are_fetched_once_and_a_failed_fetch_empties_the_page()
    {
        Mailbox.Fill(4, (mail, i) => mail with { ContentId = $"c{i}" });
        Service.OmitContent = id => id == "c2";
        StartStore(needContent: true);

        Assert.Equal(["Content 3", "Content 2"], Page(2).mailList![1].Select(mail => mail.content));
        Assert.Equal("/c2_mail_quon", Assert.Single(Kit.Services.MailContents.Traffic.Calls).Path);

        Service.Traffic[ContentList].Status = 500;
        Kit.Services.MailContents.Traffic.Status = 500;
        Assert.Empty(Page(2).mailList!);
        Sdk.resetTimeMarks();
        Assert.Equal(["Content 3", "Content 2"], Page(2).mailList![1].Select(mail => mail.content));
    }

    [Fact]
    public void Top_order_mails_come_once_even_if_the_texts_of_a_page_fail()
    {
        Mailbox.Fill(7, (mail, i) => mail with { ContentId = $"c{i}", Order = (byte)(i == 0 ? 1 : 0) });
        StartStore(needContent: true);
        string[] PageWithout(int? status)
        {
            Service.Traffic[ContentList].Status = Kit.Services.MailContents.Traffic.Status = status;
            return PageIds(2);
        }

        Assert.Empty(PageWithout(500));
        Assert.Equal(["m0", "m4", "m3"], PageWithout(null));
        Assert.Empty(PageWithout(500));
        Assert.Empty(PageWithout(null));
    }

    [Fact]
    public void A_content_that_the_service_sends_as_null_comes_from_the_content_network()
    {
        Mailbox.Fill(1, (mail, _) => mail with { ContentId = "c" });
        StartStore();
        Service.Traffic[ContentList].Answer = """{"retCode":"succ","data":{"c":null}}""";

        Assert.Equal("Content 0", DetailOf("m0")!.content);
    }

    [Fact]
    public void A_detail_brings_its_content_or_is_null()
    {
        string large = new('é', 1 << 19);
        Mailbox.Fill(2, (mail, i) => mail with { ContentId = $"c{i}", Content = large });
        StartStore();

        Assert.Equal(large, DetailOf("m0")!.content);
        Assert.Equal(large, MailDBManager.GetMailContentFromFile("m0"));
        Service.Traffic[ContentList].Answer = MailService.Refusal;
        Kit.Services.MailContents.Traffic.Status = 404;
        Assert.Equal(large, DetailOf("m0")!.content);
        Assert.Null(DetailOf("m1"));
        Assert.Null(DetailOf("unknown"));
    }

    [Fact]
    public void Locked_mails_are_paged_and_a_second_query_in_flight_is_refused()
    {
        Mailbox.Fill(3, (mail, i) => mail with { IsLock = i != 1, MailType = i });
        StartStore();

        Sdk.queryLockedMailList(5);
        Assert.Equal(["m2", "m0"], Ids(Result<ORVKMailLockList>("notifyLockedMailList", () => Sdk.queryLockedMailList(1)).mailList));
        Assert.True(Logged("MailController:queryLockedMailList error operatorExecuteFunctionSet"));
        Assert.Empty(Result<ORVKMailLockList>("notifyLockedMailList", () => Sdk.queryLockedMailList(5)).mailList!);
    }

    [Theory]
    [InlineData(0, null, 0)]
    [InlineData(1, "1:m2,m0", 2)]
    [InlineData(2, "1:m2 2:m3,m1", 3)]
    public void Mails_that_are_being_deleted_are_left_out(int scope, string? page, int rewards)
    {
        Mailbox.Fill(4, (mail, i) => mail with { MailType = 1 + i % 2, Reward = "gold" });
        StartStore();
        Service.Traffic["update-del-status"].Hold();
        Store.DeleteMail(scope, [2], ["m0"], excludeUnread: false, excludeLocked: false, excludeReward: false);

        Sdk.queryMailListBeforeTimeMarks([1, 2], 9, "", bGetTopOrderMail: false);
        Sdk.queryUnRewardMailCount([1, 2], isUnReward: true, "");
        Sdk.queryMailDetailInfo(scope == 1 ? "m1" : "m0", 0);
        PumpUntil(() => Store.mExecuteFunctionSet.Count == 1);

        ORVKMailListInfo? info = Game.Arguments<ORVKMailListInfo>(Paged).SingleOrDefault();
        Assert.Equal(page, info == null ? null : string.Join(' ', info.mailTypes!.Select(type => $"{type}:{string.Join(',', Ids(info.mailList![type]))}")));
        ORVKMailUnRewardCountResult count = Game.Arguments<ORVKMailUnRewardCountResult>("notifyUnRewardMailCount").Single();
        Assert.Equal((rewards, 2), (count.count, count.mailTypes!.Length));
        Assert.Null(Game.Arguments<ORVKMailData>("notifyGameMailDetailInfo").Single());
    }

    [Fact]
    public void A_page_leaves_out_what_was_deleted_while_its_texts_were_loading()
    {
        Mailbox.Fill(1, (mail, _) => mail with { ContentId = "old" });
        StartStore(needContent: true);
        Service.Traffic[ContentList].Answer = """{"retCode":"succ","data":{"old":"old text"}}""";
        Service.Traffic[ContentList].Hold();
        Sdk.queryMailListBeforeTimeMarks([1], 10, "", bGetTopOrderMail: false);
        PumpUntil(() => Requests(ContentList).Count == 1);
        Update(() => Store.DeleteMail(2, null, ["m0"], excludeUnread: false, excludeLocked: false, excludeReward: false));
        Service.Traffic[ContentList].Release();
        PumpUntil(Paged);

        Assert.Empty(Game.Arguments<ORVKMailListInfo>(Paged)[0].mailList![1]);
        Assert.Empty(Sql("select MailId from MailContent"));
    }

    [Fact]
    public void Pages_reach_the_mails_behind_many_sent_copies()
    {
        const int pageSize = 10;
        Mailbox.Fill(1 + pageSize, (mail, i) => i == 0 ? mail : mail with { FromRoleId = Role, ToRoleId = Role, Sf = MailRecord.SendBoxFlag });
        StartStore();

        Assert.Equal(["m0"], [.. PageIds(pageSize), .. PageIds(pageSize), .. PageIds(pageSize)]);
    }

    private ORVKMailListInfo Page(int count) =>
        Result<ORVKMailListInfo>(Paged, () => Sdk.queryMailListBeforeTimeMarks([1, 2], count, "mark", bGetTopOrderMail: true));
}
