using Engine.Application;
using Engine.Hosting;
using Plugins.ORVKCommonDataSDK;
using Plugins.ORVKStageWebSocketSDK;
using Services;
using Services.Gateway;

namespace ClientKit.Tests.Realtime;

/// <summary>
/// Random calls of a game that changes its player and its handlers while the gateway refuses, hangs, closes and drops connections, and whose callbacks
/// throw, call back in and connect as another player. Frames reach only their player's registered handlers, and the last player ends up connected.
/// </summary>
public sealed class SessionRandomCallTests : IDisposable
{
    private const int Rounds = 60, CallsPerRound = 4, DeepestNesting = 5;

    private static readonly string[] players = ["42", "43", "44"];

    private readonly HeadlessHost host = new();
    private readonly LocalServices services = LocalServices.Start();
    private readonly SessionManager session = SessionManager.Instance;
    private readonly List<string> violations = [];
    private readonly List<Handler> handlers = [];
    private Random random = new();
    private string player = "";
    private bool isCalm;
    private int depth;

    private GatewayService Gateway => services.Gateway;

    public void Dispose()
    {
        host.Dispose();
        services.Dispose();
    }

    [Theory]
    [MemberData(nameof(Seeds.Few), MemberType = typeof(Seeds))]
    public void Frames_reach_only_their_players_handlers_and_the_last_player_is_connected(int seed)
    {
        random = new Random(seed);
        DomainConfigV2.SetWebsocketUrl(services.Address.Replace("http", "ws") + GatewayService.Path);
        for (int round = 0; round < Rounds; round++)
        {
            for (int i = 0; i < CallsPerRound; i++)
                Act();
            host.Step(random.Next(8) == 0 ? 2.6f : 0.02f);
            host.StepUntil(() => random.Next(4) == 0);
        }

        isCalm = true;
        Heal();
        foreach (GatewaySession connection in Gateway.Sessions)
            connection.Resume();
        Register();
        Connect("42");
        host.WaitUntil(() =>
        {
            host.Step(1);
            // An earlier close may still be on its way, even to a session that is already listed.
            if (session.DebugValidSession() == "no validSessions")
                Connect("42");
            session.SendAsync("hello");
            return Gateway.Sessions is [{ UserId: "42" } connection] && connection.Texts.Contains("hello");
        });
        Assert.Empty(violations);
        Assert.DoesNotContain(host.Entries, entry => entry.Kind == LogKind.Exception && !entry.Text.Contains("the game's"));
    }

    private void Act()
    {
        GatewaySession? connection = Gateway.Sessions is { Count: > 0 } open ? open[random.Next(open.Count)] : null;
        switch (random.Next(16))
        {
            case 0 or 1 or 2:
                Connect(players[random.Next(players.Length)]);
                break;
            case 3 or 4:
                Register();
                break;
            case 5:
                Unregister();
                break;
            case 6:
                session.SendAsync("text");
                break;
            case 7:
                session.SendAsync([1, 2, 3]);
                break;
            case 8 or 9 or 10:
                connection?.Send($$"""{"to":"{{connection.UserId}}"}""");
                break;
            case 11:
                connection?.Close();
                break;
            case 12:
                connection?.Cut();
                break;
            case 13:
                connection?.Stall();
                break;
            default:
                Heal();
                if (random.Next(3) == 0)
                    Gateway.Traffic.Status = 503;
                else if (random.Next(3) == 0)
                    Gateway.Traffic.Hold();
                break;
        }
    }

    private void Heal()
    {
        Gateway.Traffic.Release();
        Gateway.Traffic.Status = null;
    }

    private void Connect(string next)
    {
        session.Connect(null, "app", next, 7, React, React, React, React, React);
        // A callback inside this call may have connected as another player.
        player = players.First(id => session.connectParam.Contains($"user-id={id}&"));
    }

    private void Register()
    {
        var handler = new Handler(this);
        handlers.Add(handler);
        session.RegisterHandler(DomainConfigV2.GET_WEBSOCKET_URL, handler);
        session.RegisterProtoHandler(handler);
    }

    private void Unregister()
    {
        if (handlers.Count == 0)
            return;
        Handler handler = handlers[random.Next(handlers.Count)];
        handlers.Remove(handler);
        session.UnRegisterHander(handler);
        session.UnRegisterHanderProto(handler);
    }

    private void React()
    {
        if (isCalm || depth == DeepestNesting)
            return;
        depth++;
        try
        {
            switch (random.Next(5))
            {
                case 0:
                    throw new InvalidOperationException("the game's");
                case 1:
                    Connect(player);
                    break;
                case 2:
                    Act();
                    Act();
                    session.Update();
                    break;
            }
        }
        finally
        {
            depth--;
        }
    }

    private sealed class Handler(SessionRandomCallTests game) : IMessageHandler, IMessageHandlerProto
    {
        public string[]? GetCmds() => null;

        public void OnCmdMessage(string cmd, string message) => game.violations.Add("No frame has a command.");

        public void OnRawMessage(string message)
        {
            if (!game.handlers.Contains(this) || !message.Contains($"\"{game.player}\""))
                game.violations.Add($"{message} reaches player {game.player}, handler registered: {game.handlers.Contains(this)}");
            game.React();
        }

        public void OnProtoMessage(byte[] proData)
        {
            if (!game.handlers.Contains(this))
                game.violations.Add("A binary frame reaches a removed handler.");
            game.React();
        }
    }
}
