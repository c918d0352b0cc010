using System.Net;
using System.Net.Sockets;
using System.Runtime.CompilerServices;
using Engine.Application;
using Engine.Hosting;
using Google.Protobuf;
using Google.Protobuf.WellKnownTypes;
using Plugins.ORVKCommonDataSDK;
using Plugins.ORVKStageWebSocketSDK;
using Services;
using Services.Gateway;
using Tidewell;

namespace ClientKit.Tests.Realtime;

public sealed class SessionTests : IDisposable
{
    private readonly HeadlessHost host = new();
    private LocalServices services = LocalServices.Start();
    private readonly SessionManager session = SessionManager.Instance;
    private readonly Player player;

    public SessionTests()
    {
        DomainConfigV2.SetWebsocketUrl(services.Address.Replace("http", "ws") + GatewayService.Path);
        ORVKWebsocketSDKLog.SetLogLevel(ELogLevel.LOG);
        ORVKWebsocketSDKLog.SetConsoleLog(true);
        player = new Player(session, "42");
    }

    public void Dispose()
    {
        host.Dispose();
        services.Dispose();
    }

    [Fact]
    public void Two_sessions_chat_and_reconnect_after_a_gateway_restart()
    {
        var otherSession = new SessionManager();
        var other = new Player(otherSession, "43");
        session.RegisterProtoHandler(player);
        otherSession.RegisterProtoHandler(other);
        player.Connect();
        other.Connect();
        Until(() => player.Events.Count == 2 && other.Events.Count == 2);
        player.Say("hello");
        // Wait for both, because frames still in flight are lost when the gateway stops.
        Until(() => player.Chat.Any() && other.Chat.Any());
        Assert.Equal(["hello"], other.Chat);
        Assert.Equal(["connected", "logged in"], player.Events);

        int port = new Uri(services.Address).Port;
        services.Dispose();
        Until(() => player.Events.Contains("failed") && other.Events.Contains("failed"));
        services = LocalServices.Start(port);
        Until(() => player.Events[^1] == "logged in" && other.Events[^1] == "logged in", frame: 1);
        Assert.Equal("reconnected", player.Events[^2]);
        other.Say("still there?");
        Until(() => player.Chat.Count() == 2);
        Assert.Equal("still there?", player.Chat.Last());
        Assert.DoesNotContain("closed", player.Events);

        void Until(Func<bool> test, float frame = 0, [CallerArgumentExpression(nameof(test))] string text = "") => host.WaitUntil(
            () =>
            {
                host.Step(frame);
                otherSession.Update();
                return test();
            },
            text: text);
    }

    [Fact]
    public void Connecting_again_reports_the_state_of_the_session()
    {
        services.Gateway.Traffic.Status = 503;
        services.Gateway.Traffic.Hold();
        player.Connect();
        player.Connect();
        Assert.Contains("websocket connect : state is Connectting,plase wait.", LogText());
        Assert.Empty(player.Events);
        services.Gateway.Traffic.Release();
        host.WaitUntil(IsWaitingToRetry);
        player.Connect();
        Assert.Equal(["failed"], player.Events);
        Assert.Contains("websocket connect err : socket state = socket is null!", LogText());
        // During an outage, every attempt would log a stack trace.
        Assert.Empty(Assert.Single(host.Entries, static entry => entry.Text.StartsWith("Connect Task Begin")).StackTrace);

        services.Gateway.Traffic.Status = null;
        host.Step(5.1f);
        host.WaitUntil(() => player.Events.Count == 2);
        Assert.Equal("reconnected", player.Events[1]);
        player.Connect();
        Assert.Equal(["connected", "logged in"], player.Events[2..]);
        host.WaitUntil(() => services.Gateway.Sessions.Count == 1);
    }

    [Fact]
    public void A_handshake_that_the_gateway_does_not_answer_is_given_up_and_tried_again()
    {
        services.Gateway.Traffic.Hold();
        player.Connect();
        host.WaitUntil(() => services.Gateway.Traffic.Calls.Count == 1);
        host.Step(30.1f);
        host.WaitUntil(IsWaitingToRetry);
        Assert.Equal(["failed"], player.Events);

        services.Gateway.Traffic.Release();
        host.Step(5.1f);
        host.WaitUntil(() => player.Events.Contains("reconnected"));
    }

    /// <summary>The first user's connection may be open, connecting or waiting to retry.</summary>
    [Theory]
    [InlineData("open")]
    [InlineData("connecting")]
    [InlineData("waiting")]
    public void Connecting_as_another_user_replaces_the_connection(string state)
    {
        session.RegisterProtoHandler(player);
        services.Gateway.Traffic.Status = state == "waiting" ? 503 : null;
        player.Connect();
        if (state != "connecting")
            host.WaitUntil(() => player.Events.Contains("logged in") || IsWaitingToRetry());
        services.Gateway.Traffic.Status = null;
        player.Events.Clear();

        new Player(session, "43").Connect();
        host.WaitUntil(() => player.Events.Count == 2);
        Assert.Equal(["connected", "logged in"], player.Events);
        host.WaitUntil(() => services.Gateway.Sessions is [{ UserId: "43" }]);
        // Long enough for the first connection to retry, which it must not do.
        host.Step(5.1f, frames: 3);
        Assert.Equal(2, player.Events.Count);
        Assert.Equal(2, Attempts());
    }

    [Theory]
    [InlineData("42")]
    [InlineData("43")]
    public void An_unanswered_close_neither_blocks_the_next_session_nor_keeps_the_connection(string next)
    {
        session.RegisterProtoHandler(player);
        player.Connect();
        host.WaitUntil(() => player.Events.Contains("logged in"));
        services.Gateway.Sessions[0].Stall();
        session.UnRegisterHanderProto(player);

        var other = new Player(session, next);
        session.RegisterProtoHandler(other);
        other.Connect();
        Assert.Equal("closed", player.Events[^1]);
        host.WaitUntil(() => other.Events.Contains("logged in"));
        host.Step(5.1f);
        host.WaitUntil(() => services.Gateway.Sessions.Count == 1);
        Assert.Equal(["connected", "logged in"], other.Events);
    }

    [Fact]
    public void A_session_whose_close_stays_unanswered_ends_all_the_same()
    {
        session.RegisterProtoHandler(player);
        player.Connect();
        host.WaitUntil(() => player.Events.Contains("logged in"));
        services.Gateway.Sessions[0].Stall();
        session.UnRegisterHanderProto(player);
        host.Step(5.1f);
        host.WaitUntil(() => player.Events.Count == 3);
        Assert.Equal("closed", player.Events[2]);
    }

    [Fact]
    public void The_next_user_ends_a_handshake_that_the_gateway_never_answers()
    {
        using var gateway = new TcpListener(IPAddress.Loopback, 0);
        gateway.Start();
        DomainConfigV2.SetWebsocketUrl($"ws://{gateway.LocalEndpoint}/");
        player.Connect();
        using TcpClient connection = gateway.AcceptTcpClient();
        var requests = new StreamReader(connection.GetStream());
        // Until the first request is sent, the next one may take over its connection.
        Assert.Contains("user-id=42", requests.ReadLine());
        new Player(session, "43").Connect();
        Task closed = requests.ReadToEndAsync();
        host.Step(5.1f);
        host.WaitUntil(() => closed.IsCompleted);
    }

    [Fact]
    public void Unregistering_the_last_handler_closes_the_session_without_a_reconnect()
    {
        var texts = new TextHandler([]);
        session.RegisterProtoHandler(player);
        session.RegisterHandler(DomainConfigV2.GET_WEBSOCKET_URL, texts);
        player.Connect();
        host.WaitUntil(() => player.Events.Count == 2);
        session.UnRegisterHanderProto(player);
        session.UnRegisterHander(texts);
        host.WaitUntil(() => player.Events.Count == 3);
        Assert.Equal("closed", player.Events[2]);
        host.Step(5.1f, frames: 3);
        Assert.Equal("no validSessions", session.DebugValidSession());
        Assert.Equal(1, Attempts());

        // The old session's callbacks must not be invoked for the new one.
        new Player(session, "42").Connect();
        host.WaitUntil(() => services.Gateway.Sessions.Count == 1);
        host.Step(frames: 3);
        Assert.Equal(3, player.Events.Count);
    }

    [Fact]
    public void Text_frames_go_to_the_handlers_of_their_command()
    {
        var chat = new TextHandler(["chat", "chat"]);
        var any = new TextHandler(null);
        session.RegisterHandler(DomainConfigV2.GET_WEBSOCKET_URL, chat);
        session.RegisterHandler(DomainConfigV2.GET_WEBSOCKET_URL, any);
        session.RegisterHandler("elsewhere", new TextHandler(["chat"]));
        player.Connect();
        host.WaitUntil(() => services.Gateway.Sessions.Count == 1);
        string[] frames = ["{\"cmd\":\"chat\",\"o\":{\"n\":1}}", "{\"cmd\":\"Chat\"}", "{\"cmd\":\"\"}", "{\"n\":1}", "plain text", "{}"];
        foreach (string frame in frames)
            services.Gateway.Sessions[0].Send(frame);
        host.WaitUntil(() => any.Received.Contains("raw {}"));
        Assert.Equal(["chat " + frames[0], "raw " + frames[2], "raw " + frames[3], "raw {}"], chat.Received);
        Assert.Equal(["raw " + frames[2], "raw " + frames[3], "raw {}"], any.Received);
        Assert.Contains("OnMessage meet Exception,ws:" + DomainConfigV2.GET_WEBSOCKET_URL + ",message:plain text", LogText());
    }

    [Fact]
    public void Secrets_in_text_frames_are_sent_intact_but_masked_in_the_log()
    {
        player.Connect();
        host.WaitUntil(() => services.Gateway.Sessions.Count == 1 && player.Events.Count == 1);
        const string secret = "{\"cmd\":\"你好\",\"token\":\"sesame\"}";
        session.SendAsync(secret);
        host.WaitUntil(() => services.Gateway.Sessions[0].Texts.Count == 1);
        Assert.Equal(secret, services.Gateway.Sessions[0].Texts[0]);
        services.Gateway.Sessions[0].Send(secret);
        host.WaitUntil(() => LogText().Contains("messageEventArgs:{\"cmd\":\"你好\""));
        Assert.DoesNotContain("sesame", LogText());
    }

    [Fact]
    public void Binary_frames_except_the_login_confirmation_go_to_all_handlers()
    {
        player.Connect();
        host.WaitUntil(() => LogText().Contains("protoHandlers is not found"));
        Assert.Equal(["connected"], player.Events);

        var broken = new BrokenHandler();
        session.RegisterProtoHandler(player);
        session.RegisterProtoHandler(broken);
        GatewaySession server = services.Gateway.Sessions[0];
        server.Send(Command(type: 0));
        server.Send(Command(type: 1));
        server.Send([0x0a, 0xff]);
        host.WaitUntil(() => LogText().Contains("SessionManager------Google.Protobuf.InvalidProtocolBufferException"));
        Assert.Equal(["connected", "logged in"], player.Events);
        Assert.Equal("net", Assert.Single(player.Frames).Module);
        // Both threw on the malformed frame.
        Assert.Equal([Command(type: 0), [0x0a, 0xff]], broken.Received);
        Assert.Equal(3, LogText().Split("on message warn : ").Length - 1);

        static byte[] Command(int type) =>
            new PvData { Module = "net", Type = 3, Data = Any.Pack(new PvCommandInfo { Type = type }) }.ToByteArray();
    }

    [Fact]
    public void Native_socket_notifications_go_to_the_text_handlers()
    {
        TextHandler login = new(["x", "login.success"]), any = new(null);
        session.useNativeSocket = true;
        session.RegisterHandler(null, login);
        session.RegisterHandler(null, any);
        session.notifyLoginResult("in");
        session.notifyWsMessage("text");
        session.UnRegisterHander(login);
        session.notifyWsMessage("more");
        Assert.Equal(["login.success in", "raw text"], login.Received);
        Assert.Equal(["raw text", "raw more"], any.Received);
    }

    [Fact]
    public void A_heartbeat_goes_out_more_than_20_real_seconds_after_the_last()
    {
        player.Connect();
        host.WaitUntil(() => services.Gateway.Sessions.Count == 1 && player.Events.Count == 1);
        Time.Scale = 0;
        host.Step(21);
        float last = Time.UnscaledNow;
        Assert.Equal(1, HeartbeatsSoFar());
        host.Step(last + 19.9f - Time.UnscaledNow);
        Assert.Equal(1, HeartbeatsSoFar());
        host.Step(last + 20.1f - Time.UnscaledNow);
        Assert.Equal(2, HeartbeatsSoFar());
    }

    [Fact]
    public void Sending_without_a_connection_logs_errors()
    {
        session.SendAsync("text");
        session.SendAsync([1]);
        Assert.Equal(["Session isNull!", "Session isNull!", "Session isNull or session is closed!"],
            host.Entries.Where(entry => entry.Kind == LogKind.Error).Select(entry => entry.Text.Split("</color> ")[^1]));
    }

    [Fact]
    public void Null_is_not_sent_and_leaves_the_session_open()
    {
        player.Connect();
        host.WaitUntil(() => services.Gateway.Sessions.Count == 1 && player.Events.Count == 1);
        session.SendAsync((string?)null);
        session.SendAsync((byte[]?)null);
        session.SendAsync("next");
        host.WaitUntil(() => services.Gateway.Sessions[0].Texts.Count > 0);
        Assert.Equal(["next"], services.Gateway.Sessions[0].Texts);
        Assert.Equal(["connected"], player.Events);
    }

    // Frames arrive in order, so once the marker has arrived, all earlier heartbeats have too.
    private int HeartbeatsSoFar()
    {
        GatewaySession server = services.Gateway.Sessions[0];
        int texts = server.Texts.Count;
        session.SendAsync("mark");
        host.WaitUntil(() => server.Texts.Count > texts);
        return server.Heartbeats;
    }

    private bool IsWaitingToRetry() => LogText().Contains("TryReconnect number ：1.");

    private int Attempts() => host.Entries.Count(entry => entry.Text.Contains("BeginConnectServer"));

    private string LogText() => string.Join("\n", host.Entries.Select(entry => entry.Text));

    private sealed class BrokenHandler : IMessageHandlerProto
    {
        public List<byte[]> Received { get; } = [];

        public void OnProtoMessage(byte[] proData)
        {
            Received.Add(proData);
            throw new InvalidOperationException();
        }
    }
}
