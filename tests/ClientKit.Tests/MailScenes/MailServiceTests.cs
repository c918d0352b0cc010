/*
 * Sends signed commands over HTTP to a local mail service and checks the JSON replies, the pushes
 * and the stored mails. Each test starts its own services, prepares the mailbox of one role
 * directly or through commands, and then calls Post, which builds the signature and parses the
 * answer. Reading the mailbox afterwards shows whether a command really changed anything.
 */
using System.Net;
using System.Net.Http.Json;
using System.Text.Json.Nodes;
using Services;
using Services.Mail;

namespace ClientKit.Tests.MailScenes;

/// <summary>The rules of the local mail service that the clients' own tests would not notice.</summary>
public sealed class MailServiceTests : IDisposable
{
    private const long Role = 42;

    private readonly LocalServices services = LocalServices.Start();
    /// <summary>
    /// Unpacks gzip replies, so the tests can read the body as plain text.
    /// </summary>
    private readonly System.Net.Http.HttpClient http = new(new SocketsHttpHandler { AutomaticDecompression = DecompressionMethods.GZip });

    private Mailbox Mailbox => services.Mail.Mailbox(Role);

    public void Dispose()
    {
        http.Dispose();
        services.Dispose();
    }

    [Theory]
    [InlineData(null, 0, "m5 m4")]
    [InlineData("m3", 0, "m2 m1")]
    [InlineData("m1", 1, "m2 m3")]
    public async Task Pages_go_back_newest_first_and_forward_oldest_first(string? from, int order, string expected)
    {
        Mailbox.Fill(6);
        // A start time of -1 means from the newest mail. Otherwise the mail at that time is left
        // out: from m3 backwards gives m2 and m1, from m1 forwards m2 and m3.
        long fromTime = from == null ? -1 : Mailbox.Find(from)!.CreateTime;

        JsonNode reply = await Post("get-mail-paging", new { typeList = (int[])[1], fromTime, order, count = 2 });

        Assert.Equal(expected, string.Join(' ', reply["data"]!["mailList"]!.AsArray().Select(mail => mail!["mailId"])));
    }

    /// <summary>
    /// The second case leaves the body signature valid, because Post fills it in for null, so the
    /// wrong one in the query alone must cause the refusal.
    /// </summary>
    [Theory]
    [InlineData("", "wrong")]
    [InlineData("?a=app&t=1&s=wrong", null)]
    public async Task A_wrong_signature_changes_nothing(string query, string? sign)
    {
        Mailbox.Fill(1);

        JsonNode reply = await Post("update-del-status" + query, new { mailIdList = (string[])["m0"] }, sign);

        Assert.Equal("wrong signature", (string?)reply["retCode"]);
        Assert.Single(Mailbox.Mails);
    }

    [Fact]
    public async Task Only_real_changes_are_pushed_and_raise_the_update_time()
    {
        // Only m0 starts out read. It still counts as a success in the reply, but just m1 may
        // appear in the push.
        IReadOnlyList<MailRecord> before = Mailbox.Fill(2, (mail, i) => mail with { ReadStatus = i == 0 });
        var pushes = new List<string>();
        services.Mail.Pushed += (_, json) => pushes.Add(json);

        JsonNode reply = await Post("update-read-status", new { mailIdList = (string[])["m0", "m1", "gone"] });

        Assert.Equal("""{"succList":["m0","m1"],"failList":["gone"]}""", reply["data"]!.ToJsonString());
        Assert.Equal(
        [
            """{"type":"mail","event":"mail-update","param":["m1"]}""",
            """{"type":"mail","event":"redPointCount","param":{"countByType":{"1":2},"unreadCount":{"1":0},"unreadSum":0}}""",
        ], pushes);
        // The whole record is compared, so an untouched update time is part of the check.
        Assert.Equal(before[0], Mailbox.Find("m0"));
        Assert.True(Mailbox.Find("m1")!.UpdateTime > before[1].UpdateTime);
    }

    [Fact]
    public async Task A_long_content_is_left_out_of_lists_and_served_by_the_content_network()
    {
        // The text is 2,000 characters but 6,000 bytes in UTF-8.
        string content = new('狼', 2000);
        await Post("send-user-mail", new { fromRoleId = 7, toRoleIds = (long[])[Role], content });

        JsonNode mail = (await Post("get-mail-init", new { timeBeforeNow = 0 }))["data"]!.AsObject().Single().Value!;

        Assert.Equal("", (string?)mail["content"]);
        // The list carries only the contentId. The path joins it with "_mail_app", which ends in
        // the appId that Post sends.
        Assert.Equal(content, await http.GetStringAsync($"{services.Address}/{mail["contentId"]}_mail_app"));
        Assert.Equal(HttpStatusCode.NotFound, (await http.GetAsync($"{services.Address}/unknown_mail_app")).StatusCode);
        // Sending also stores a copy in the sender's mailbox, flagged as a send box mail.
        Assert.Equal(MailRecord.SendBoxFlag, services.Mail.Mailbox(7).Mails.Single().Sf);
    }

    [Fact]
    public async Task Answers_to_a_poll_are_counted()
    {
        await Post("send-statistic-mail", new { timeoutDur = 600, sendMailData = new { fromRoleId = 7, toRoleIds = (long[])[Role] } });
        MailRecord mail = Mailbox.Mails.Single();

        JsonNode answered = await Post("reply-statistic-mail", new { reply = "A", replyFromMailId = mail.MailId });
        // The reply names the received mail, while the count is asked for by the poll's own id.
        JsonNode counted = await Post("get-statistic-info", new { statisticId = mail.StatisticData!.StatisticId });

        Assert.Equal("A", (string?)answered["data"]!["statisticData"]!["reply"]);
        Assert.Equal("""{"A":"1"}""", counted["data"]!["statisticData"]!.ToJsonString());
    }

    private async Task<JsonNode> Post(string command, object param, string? sign = null)
    {
        // The signed text is the appId "app", the timestamp "1" and the secret joined together, so
        // a change to either value in the body below must be made here too.
        sign ??= ServiceKeys.Digest("app1" + services.Keys.ApiSecret);
        using HttpResponseMessage response = await http.PostAsJsonAsync(
            services.Address + MailService.Path + command, new { appId = "app", timestamp = "1", sign, roleId = $"{Role}", param });
        // The status code is not checked, so a refusal comes back as JSON like any other answer.
        return JsonNode.Parse(await response.Content.ReadAsStringAsync())!;
    }
}
