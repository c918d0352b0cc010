using Engine.Application;
using Google.Protobuf;
using Google.Protobuf.WellKnownTypes;
using Plugins.ORVKStageMailSDK;
using Plugins.ORVKStageSDK.MailMessage;
using Plugins.ORVKWebSessionSDK;
using Tidewell;

namespace ClientKit.Tests.Mail;

public sealed class PushTests : MailFixture
{
    private const string RedPoint = """{"type":"mail","event":"redPointCount","param":{"countByType":{"3":5},"unreadCount":{"3":2,"7":1},"unreadSum":3}}""";
    private const string Update = """{"type":"mail","event":"mail-update","param":["m0","m1"],"r":"x","s":1}""";

    private IEnumerable<string> UpdatedIds =>
        Game.Arguments<ORVKMailUpdateResult>("notifyMailUpdate").Select(update => string.Join(' ', update.mailList!.Select(mail => mail.mailId)));

    [Fact]
    public void New_mails_and_counts_arrive_even_during_start_up_but_updates_are_dropped()
    {
        Init();
        // More than 2^31 ms apart: a comparison by 32-bit difference would put the old mail first.
        Link.Push("""{"type":"mail","event":"mail-new","param":[{"mailId":"old","createTime":5},{"mailId":"new","createTime":3000000000}]}""");
        Link.Push(RedPoint);
        Link.Push(Update);
        PumpUntil("notifyFinishMailSDKInit");
        Drain();

        Assert.Equal(["new old"], UpdatedIds);
        Assert.Equal("""{"unreadCount":3,"mailTypeMap":{"3":2,"7":1},"allCountTypeMap":{"3":5}}""",
            MailJson.Write(Assert.Single(Game.Arguments<object>("onRedPointCountMail"))));
        Assert.Empty(Requests("get-updated-mail-list"));
    }

    [Fact]
    public void An_update_fetches_the_mails_unless_that_command_is_in_flight()
    {
        Service.Mailbox(Role).Fill(2);
        Link.Via = FakeLink.Route.OwnThread;
        Start();
        Sdk.GetMailData(["m0"]);
        Link.Push(Update);
        Drain();
        Assert.Equal(["onGetMailData"], Game.Methods);

        foreach (string? answer in (string?[])["no JSON", "{}", null])
        {
            Service.Traffic["get-updated-mail-list"].Answer = answer;
            Link.Push(Update);
            Drain();
        }

        Assert.Equal(["m1 m0"], UpdatedIds);
        Assert.Equal(2, Errors.Count);
    }

    [Fact]
    public void New_mails_arrive_beside_unreadable_ones()
    {
        Start();
        Link.Push("""{"type":"mail","event":"mail-new","param":[null,7,{"mailId":"m1","order":300},{"mailId":"m2","title":"cut \ud83d"}]}""");
        Drain();

        Assert.Equal(["m1 m2"], UpdatedIds);
        Assert.Equal("cut \ufffd", Game.Arguments<ORVKMailUpdateResult>("notifyMailUpdate")[0].mailList![1].title);
    }

    [Fact]
    public void Other_native_calls_are_logged_and_change_nothing()
    {
        Start();
        (string Method, string Json, string? Line)[] calls =
        [
            (FakeLink.Config, """{"disableSDK":1}""", "already didRecieveConfigCallback！No more processing."),
            (FakeLink.Status, """{"code":2}""", "WebSocket state code : 2"),
            (FakeLink.Status, "{}", "err : code not found."),
            (FakeLink.Status, "[1]", "err : code not found."),
            (FakeLink.Status, """{"code":"1"}""", null),
            (FakeLink.Status, """{"code":1.5}""", null),
            (FakeLink.Status, "no JSON", null),
            ("otherLoginCallback", "{}", "------otherLoginCallback!!"),
            ("unknown", "{}", null),
            (FakeLink.Mail, """{"cmd":"another.login","type":"mail","event":"mail-new","param":[]}""", "LoginHandler {"),
            (FakeLink.Mail, """{"type":"chat","event":"mail-new","param":[]}""", "MessageHandler {"),
            (FakeLink.Mail, """{"type":"mail","event":"mail-global"}""", "MessageHandler {"),
            (FakeLink.Mail, """{"type":"mail","event":"mail-new"}""", "MailController:notifyMailUpdateToGame-err:"),
            (FakeLink.Mail, """{"type":"mail","event":"mail-new","param":7}""", "MailController:notifyMailUpdateToGame-err:"),
            (FakeLink.Mail, RedPoint.Replace("\"7\"", "\"abc\""), "MailController:onRedPointCountToGame-err:"),
            (FakeLink.Mail, RedPoint.Replace("\"7\"", "\"03\""), "MailController:onRedPointCountToGame-err:"),
        ];
        foreach ((string method, string json, string? line) in calls)
        {
            Assert.Equal("{}", ORVKWebSessionAPI.Instance.sdkCallGameAPI(method, json));
            Assert.Contains(line ?? "jsonParam = " + json, Host.Entries[^1].Text);
        }

        Sdk.notifyQueue();
        Assert.Empty(Game.Calls);
        Assert.False(ConfigManager.getConfig().IsDisableSDK);
    }

    [Fact]
    public void A_storm_from_another_thread_arrives_whole_and_in_order()
    {
        Start();
        Sdk.HandleDebugLogShow(bShow: false);
        string[] ids = [.. Enumerable.Range(0, 1000).Select(i => i.ToString())];
        Task storm = Task.Run(() => Array.ForEach(ids, id => Link.Push(NewMail(id))));
        PumpUntil("notifyMailUpdate", ids.Length);
        Kit.Run(storm);
        Assert.Equal(ids, UpdatedIds);
    }

    [Fact]
    public void Damaged_pushes_and_configurations_do_no_lasting_harm()
    {
        Start();
        Sdk.HandleDebugLogShow(bShow: false);
        ORVKMailSDKLog.SetWriteFileLog(bWrite: false);
        var random = new Random(17);
        string configuration = Link.Configuration.ToJsonString()[..^1] + ""","pullCountPerTimes":"1,000","biSwitch":0}""";
        string[] pushes = [RedPoint, Update, NewMail("a")];
        for (int i = 0; i < 5000; i++)
        {
            ConfigManager.InitConfigCallBack(Damage(configuration));
            // Only a message that can't be read at all may throw, to the bridge, which logs it.
            Exception? thrown = Record.Exception(() => ORVKWebSessionAPI.Instance.sdkCallGameAPI(FakeLink.Mail, Damage(pushes[i % 3])));
            Assert.True(thrown is null or System.Text.Json.JsonException, thrown?.ToString());
            Sdk.notifyQueue();
        }

        ConfigManager.InitConfigCallBack(configuration);
        Drain();
        Link.Push(NewMail("good"));
        Sdk.GetMailData(["a"]);
        PumpUntil("onGetMailData");
        Assert.Equal("good", UpdatedIds.Last());
        Assert.DoesNotContain(Host.Entries, entry => entry.Kind == LogKind.Exception);

        string Damage(string text)
        {
            string[] splinters = ["", "\"", "{", "}", "[", "]", ",", ":", "\\", "null", "-1", "1e999", "\\ud800", "狼"];
            int start = random.Next(text.Length), end = Math.Min(text.Length, start + random.Next(6));
            return text[..start] + splinters[random.Next(splinters.Length)] + (random.Next(10) == 0 ? "" : text[end..]);
        }
    }

    [Fact]
    public void Binary_frames_of_the_mail_module_are_handled_like_pushes()
    {
        Start();
        var handler = new MailProtoHandler();
        handler.OnProtoMessage([0xff]);
        handler.OnProtoMessage(Frame("chat", new PvMailJson { Data = NewMail("other module") }));
        handler.OnProtoMessage(Frame("mail", new PvError()));
        handler.OnProtoMessage(Frame("mail", new PvMailJson()));
        handler.OnProtoMessage(Frame("mail", new PvMailJson { Data = NewMail("a") }));
        Assert.ThrowsAny<Exception>(() => handler.OnProtoMessage(Frame("mail", new PvMailJson { Data = "no JSON" })));
        Sdk.notifyQueue();

        Assert.Equal(["a"], UpdatedIds);
        Assert.Collection(Errors,
            line => Assert.Contains("MailProtoHandler------", line),
            line => Assert.EndsWith("anyData unpack PvMailJson error.", line),
            line => Assert.Contains("PvMailJson.data is null!", line));

        static byte[] Frame(string module, IMessage content) => new PvData { Module = module, Data = Any.Pack(content) }.ToByteArray();
    }
}
