using Desktop.Native;
using Engine.Hosting;
using Google.Protobuf;
using Google.Protobuf.WellKnownTypes;
using Plugins.ORVKWebSessionSDK;
using Plugins.ORVKWsCommonSDK;
using Services;
using Services.Gateway;
using Tidewell;

namespace Desktop.Tests.Native;

/// <summary>Tests the desktop realtime classes through the client's bridges, against the local services.</summary>
public sealed class RealtimeTests : IDisposable
{
    private readonly LocalServices services = LocalServices.Start();
    private readonly HeadlessHost host;

    public RealtimeTests()
    {
        host = new HeadlessHost(new HostSettings
        {
            Values = new Dictionary<string, string> { ["Kit.Host"] = services.Address, ["Kit.RetrySeconds"] = "0.02" },
        });
        NativeClasses.Register();
    }

    public void Dispose()
    {
        host.Dispose();
        services.Dispose();
    }

    [Fact]
    public void The_foundation_sdk_delivers_configuration_login_and_mail_events()
    {
        services.Configuration.Change = data => data["mail"]!["pullCountPerTimes"] = 50;
        services.Configuration.Traffic.Status = 500;
        var game = new Game();
        ORVKWebSessionAPI.Instance.registerSDKCallGameInstance(game);
        Assert.Equal("{}", ORVKWebSessionAPI.Instance.gameCallSdk("initSDK",
            """{"appId":"quon","serverId":7,"userId":"42","deviceId":"device","serverType":0,"areaType":1,"domainType":0}"""));
        host.WaitUntil(() => services.Configuration.Traffic.Calls.Count > 1);
        Assert.Equal("Quon", services.Configuration.Traffic.Calls[0].Headers.UserAgent);
        Assert.Empty(game.Calls);

        services.Configuration.Traffic.Status = null;
        host.WaitUntil(() => game.Calls.Count == 2);
        string configuration = $$"""{"pullCountPerTimes":50,"serverApiSecret":"{{services.Keys.ApiSecret}}","serverApiUrl":"{{services.Address}}"}""";
        Assert.Equal(["didRecieveConfigCallback " + configuration, """websocketConnectStatusCallback {"code":1}"""], game.Calls);

        services.Gateway.Sessions[0].Cut();
        host.WaitUntil(() => game.Calls.Count == 3);
        // A malformed frame must not block the next one.
        services.Gateway.Sessions[0].Send([0xff]);
        services.Gateway.PushMail("42", """{"type":"mail","event":"mail-update","param":["狼"]}""");
        host.WaitUntil(() => game.Calls.Count == 4);
        Assert.Equal("""recieveMailModuleDataCallback {"type":"mail","event":"mail-update","param":["狼"]}""", game.Calls[^1]);
        Assert.DoesNotContain(host.Entries, entry => entry.Text.Contains(services.Keys.ApiSecret));
    }

    [Fact]
    public void A_login_on_another_computer_is_not_thrown_out_again_but_the_games_chat_session_is_no_such_login()
    {
        ORVKWsCommonSDK.Instance.initWsCommonSDK("quon", "device", 7, 42, "", 0, 1, 1, "en", "", new Observer());
        EndSessionAfterLoginOn(Environment.MachineName);
        EndSessionAfterLoginOn("another computer", module: "chat");
        EndSessionAfterLoginOn("another computer");
        Assert.False(host.StepUntil(() => services.Gateway.Traffic.Calls.Count > 3, realSeconds: 0.2f));
    }

    [Fact]
    public void The_common_websocket_reports_login_messages_and_close()
    {
        var observer = new Observer();
        ORVKWsCommonSDK.Instance.initWsCommonSDK("quon", "device", 7, 42, "", 0, 1, 1, "en", "", observer);
        host.WaitUntil(() => observer.Received.Count == 1);
        services.Gateway.Sessions[0].Send("""{"cmd":"chat"}""");
        host.WaitUntil(() => observer.Received.Count == 2);
        ORVKWsCommonSDK.Instance.closeCommonWs();
        host.WaitUntil(() => observer.Received.Count == 3 && services.Gateway.Sessions.Count == 0);
        Assert.Equal(["""login {"cmd":"login.success"}""", """message {"cmd":"chat"}""", "close {}"], observer.Received);
    }

    private void EndSessionAfterLoginOn(string computer, string module = "net")
    {
        host.WaitUntil(() => services.Gateway.Sessions.Count == 1);
        GatewaySession session = services.Gateway.Sessions[0];
        session.Send(new PvData { Module = module, Type = 2, Data = Any.Pack(new PvOtherLogin { DeviceName = computer }) }.ToByteArray());
        session.Close();
        host.WaitUntil(() => !services.Gateway.Sessions.Contains(session));
    }

    private sealed class Game : ORVKWebSessionSdkCallGameAPI
    {
        private readonly List<string> calls = [];

        public IReadOnlyList<string> Calls
        {
            get
            {
                lock (calls)
                    return [.. calls];
            }
        }

        public override string? sdkCallGameAPI(string methodName, string jsonParam)
        {
            lock (calls)
                calls.Add(methodName + " " + jsonParam);
            return "{}";
        }
    }

    private sealed class Observer : ORVKWsNotificationObserver
    {
        public List<string> Received { get; } = [];

        public void notifyWsMessage(string msg) => Received.Add("message " + msg);

        public void notifyLoginResult(string result) => Received.Add("login " + result);

        public void notifyCloseResult(string result) => Received.Add("close " + result);
    }
}
