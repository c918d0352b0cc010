using System.Text.Json.Nodes;
using Engine.Application;
using Package.Runtime.MiniRunTime;
using Plugins.ORVKStageMailSDK;
using Services;
using Services.Mail;

namespace ClientKit.Tests.Mail;

public sealed class CommandTests : MailFixture
{
    private const string Mail = """
        {"fromRoleId":42,"toRoleIds":[43],"flags":["f"],"title":"title","content":"content","mailType":3,"userdata":"userdata","lifetime":60,
        "version":"version","subTitle":""}
        """;

    private static readonly Dictionary<string, Command> commands = new()
    {
        ["send-user-mail"] = new(() => Send(count: 1), Mail, "notifyGameSendMail", "\"result\":true", "sendMailToPlayer", ["{}", "no JSON"]),
        ["send-statistic-mail"] = new(() => Sdk.SendStatisticsMailV1(42, [43], ["f"], "title", "content", 3, 600, "userdata", 60, "version", null),
            $$"""{"timeoutDur":600,"sendMailData":{{Mail}}}""", "notifyGameSendMail", "\"statisticsTime\":0", "sendStatisticsMailToPlayer", ["{}", "no JSON"]),
        ["get-mail-paging"] = new(() => Sdk.QueryMailList([1], needMailContent: true, 0, 1, 20, "mark", filterLockMail: false),
            """{"typeList":[1],"needMailContent":true,"fromTime":0,"order":1,"count":20,"filterLockMail":false}""",
            "noQueryMailListResult", """],"order":1,"retCode":"succ"}""", "QueryMailList", []),
        ["get-mail-lock"] = new(() => Sdk.QueryLockedMailList(needMailContent: false, 5, 20, 1, "mark"),
            """{"needMailContent":false,"fromTime":5,"count":20,"order":1}""",
            "onQueryMailListLockResult", """{"mark":"mark","mailList":[{"mailId":"m2",""", "QueryMailListLock", []),
        ["delete-has-read"] = new(() => Sdk.DeleteMail([1], [9]), """{"typeList":[1]}""", "onDeleteMail", "\"mark\":[9]", "DeleteMail", ["refusal"]),
        ["update-del-status"] = new(() => Sdk.deleteMailIds(["m0"]), """{"mailIdList":["m0"],"mailTypeList":null}""",
            "onDeleteMailIds", "\"delSuccList\":[\"m0\"]", "OnNotifyGameDeleteMail", ["refusal"]),
        ["update-read-status"] = new(() => Sdk.markAsRead(7, [1], ["m0"]), """{"mailIdList":["m0"],"mailTypeList":[1]}""",
            "onMarkAsReadResult", "\"m0\"]", "markAsRead", ["{}", "refusal"]),
        ["update-lock-status"] = new(() => Sdk.lockMail(["m0"]), """{"mailIdList":["m0"],"status":"true"}""",
            "onLockMailResult", "\"isLock\":true", "lockMail", ["{}", "refusal"]),
        ["get-mail-content"] = new(() => Sdk.GetMailContent(["m1"]), """{"mailContentIdList":["m1"]}""",
            "onGetMailContentResult", """{"m1":"Content 1"}""", "GetMailContent", ["{}", "refusal"]),
        ["get-updated-mail-list"] = new(() => Sdk.GetMailData(["m1"]), """{"needMailContent":false,"mailIdArray":["m1"]}""",
            "onGetMailData", "\"title\":\"Title 1\"", "GetMailData", ["{}", "refusal"]),
        ["get-statistic-info"] = new(() => Sdk.GetMailStatisticInfo("poll"), """{"statisticId":"poll","creatorId":0}""",
            "notifyGameMailStatisticsMessage", "\"statisticId\":\"poll\"", null, []),
        ["reply-statistic-mail"] = new(() => Sdk.StatisticsMailReply("m1", "A", "poll"),
            """{"statisticId":"poll","creatorId":0,"reply":"A","replyFromMailId":"m1"}""", "notifyMailUpdate", "\"reply\":\"A\"", null, []),
    };

    public CommandTests()
    {
        var poll = new MailStatistics("poll", 1, long.MaxValue);
        Service.Mailbox(Role).Fill(3, (mail, i) => mail with { StatisticData = i == 1 ? poll : null, IsLock = i == 2 });
        Start();
    }

    public static TheoryData<string> Names => [.. commands.Keys];

    [Theory]
    [MemberData(nameof(Names))]
    public void A_command_sends_one_signed_request_and_delivers_its_result(string name)
    {
        Command command = commands[name];
        command.Call();
        command.Call();
        Drain();

        Call request = Assert.Single(Requests(name));
        string time = (string)JsonNode.Parse(request.Body)!["timestamp"]!;
        string sign = ServiceKeys.Digest("quon" + time + Kit.Services.Keys.ApiSecret);
        string param = command.Param.ReplaceLineEndings("");
        Assert.Equal(
            $$"""{"appId":"quon","roleId":"42","timestamp":"{{time}}","sign":"{{sign}}","serverId":7,"type":"mail","cmd":"{{name}}","param":{{param}}}""",
            request.Body);
        Assert.Equal(["s", "a", "t", "server_id", "u"], request.Query.Keys);
        Assert.Equal("7 42", $"{request.Query["server_id"]} {request.Query["u"]}");
        (string method, object? result) = Assert.Single(Game.Calls);
        Assert.Equal(command.Method, method);
        Assert.Contains(command.ResultPart, MailJson.Write(result));
    }

    [Theory]
    [MemberData(nameof(Names))]
    public void A_failed_command_is_never_reported_as_success_and_does_not_block_the_next(string name)
    {
        Command command = commands[name];
        Traffic traffic = Service.Traffic[name];
        foreach (string fault in (string[])["500", "204", "no JSON", "{}", "refusal", "cut"])
        {
            traffic.Status = int.TryParse(fault, out int status) ? status : null;
            traffic.Cut = fault == "cut";
            traffic.Answer = fault == "refusal" ? MailService.Refusal : fault;
            int requests = traffic.Calls.Count, errors = Errors.Count;
            Game.Calls.Clear();
            command.Call();
            Drain();

            Assert.True(traffic.Calls.Count > requests, fault);
            Assert.True(Game.Calls.Count == (command.Delivers.Contains(fault) ? 1 : 0), fault);
            Assert.All(Game.Calls, call => Assert.DoesNotContain("\"retCode\":\"succ\"", MailJson.Write(call.Argument)));
            if (fault is "500" or "204" or "cut" && command.Label != null)
                Assert.Contains($"MailController:{command.Label}-err:", Errors[errors]);
        }

        (traffic.Cut, traffic.Answer) = (false, null);
        Game.Calls.Clear();
        command.Call();
        PumpUntil(command.Method);
        Assert.DoesNotContain(Host.Entries, entry => entry.Kind == LogKind.Exception);
    }

    [Fact]
    public void Each_copy_of_a_mail_is_posted_and_reported_and_zero_copies_release_the_command()
    {
        Send(count: 0);
        Drain();
        Send(count: 3);
        Drain();

        IReadOnlyList<Call> requests = Requests("send-user-mail");
        Assert.Equal(3, requests.Count);
        string body = Assert.Single(requests.Select(request => request.Body).Distinct());
        Assert.Equal([body, body, body], Game.Arguments<ORVKMailSendResult>("notifyGameSendMail").Select(result => result.content));
    }

    [Fact]
    public void The_body_keeps_its_timestamp_while_the_query_and_the_stores_fields_are_signed_afresh()
    {
        Host.UtcNow += TimeSpan.FromHours(1);
        long now = TimeHelper.ClientNow();
        Sdk.QueryLockedMailList(needMailContent: false, 0, 20, 0, null);
        Drain();

        Call first = Requests("get-red-point")[0], later = Requests("get-mail-lock")[0];
        Assert.EndsWith("""{"timeBeforeNow":3600000,"afterTimestamp":1630000000000}}""", first.Body);
        Assert.Equal((string?)JsonNode.Parse(first.Body)!["timestamp"], (string?)JsonNode.Parse(later.Body)!["timestamp"]);
        Assert.True(long.Parse(later.Query["t"]!) >= now);
        Assert.True((long)JsonNode.Parse(later.Body)!["param"]!["fromTime"]! >= now);

        Dictionary<string, object?> fields = MailControllerMini.getInstance().getCommonParameterByCmd("get-mail-time");
        Assert.Equal(["appId", "timestamp", "sign", "serverId", "roleId", "cmd", "type", "mark"], fields.Keys);
        Assert.Equal(ServiceKeys.Digest("quon" + TimeHelper.ClientNow() + Kit.Services.Keys.ApiSecret), fields["sign"]);
        Assert.InRange(int.Parse((string)fields["mark"]!), 1, 10_000);
    }

    [Fact]
    public void The_client_fills_in_what_replies_leave_out()
    {
        Service.Traffic["delete-has-read"].Answer = """{"retCode":"succ"}""";
        Service.Traffic["update-lock-status"].Answer = """{"retCode":"succ","isLock":true}""";
        Service.Traffic["get-mail-paging"].Answer = """{"retCode":"busy","order":5,"data":{}}""";
        Service.Traffic["reply-statistic-mail"].Answer = """{"retCode":"succ","data":{"statisticId":"poll","statisticData":{"A":"2"}}}""";
        Sdk.DeleteMail([1], null);
        Sdk.unlockMail(["m2"]);
        Sdk.QueryMailList(null, needMailContent: false, -1, 0, 1, "狼", filterLockMail: true);
        Sdk.StatisticsMailReply("m1", "A", "poll");
        Drain();

        Assert.Contains("\"status\":\"false\"", Requests("update-lock-status")[0].Body);
        Assert.Equal(
        [
            """{"data":{"delSuccList":[]},"retCode":"succ","mark":[]}""",
            """{"data":null,"retCode":"succ","isLock":false}""",
            """{"mark":"狼","mailTypes":null,"mailList":null,"order":0,"retCode":"busy"}""",
        ], Game.Calls.Select(call => MailJson.Write(call.Argument)));
    }

    [Fact]
    public void Texts_that_were_cut_within_an_emoji_cost_no_reply()
    {
        const string cut = @"cut \ud83d";
        Service.Traffic["get-mail-paging"].Answer = $$$"""{"retCode":"succ","data":{"mailList":[{"mailId":"m1"},{"mailId":"m2","title":"{{{cut}}}"}]}}""";
        Sdk.QueryMailList([1], needMailContent: false, 0, 1, 20, "mark", filterLockMail: false);
        Drain();
        Assert.Contains("cut \ufffd", MailJson.Write(Assert.Single(Game.Calls).Argument));

        Game.Calls.Clear();
        Service.Traffic["send-user-mail"].Answer = $$"""{"retCode":"fail","message":"{{cut}}"}""";
        Send(count: 1);
        Drain();
        Assert.Empty(Game.Calls);
    }

    [Fact]
    public void Commands_go_out_one_at_a_time_and_not_while_game_time_stands_still()
    {
        Time.Scale = 0;
        Service.Traffic["get-mail-content"].Hold();
        Sdk.GetMailContent(["m0"]);
        Sdk.GetMailData(["m0"]);
        Host.Step(1, frames: 10);
        Assert.Equal(0, Plugins.OrvkUtilSDK.HttpHelper.CURR_HTTP_COUNT);

        Time.Scale = 1;
        PumpUntil(() => Requests("get-mail-content").Count == 1);
        Assert.Equal(1, Plugins.OrvkUtilSDK.HttpHelper.CURR_HTTP_COUNT);
        Service.Traffic["get-mail-content"].Release();
        Drain();
        Assert.Equal(["onGetMailContentResult", "onGetMailData"], Game.Methods);
    }

    private static void Send(int count) => Sdk.sendMailV1(42, [43], ["f"], "title", "content", 3, count, "userdata", 60, "version", null);

    /// <summary>A facade call, its expected "param" and result, the label of its failed post, and the faults whose reply is still delivered.</summary>
    private sealed record Command(Action Call, string Param, string Method, string ResultPart, string? Label, string[] Delivers);
}
