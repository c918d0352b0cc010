using System.Diagnostics;
using ProtoBuf;
using QUON.Common;
using QUONNetwork;

namespace Outpost;

/// <summary>The game's messages on the TCP connection to its server.</summary>
public static class GameServer
{
    private const ushort EchoMessage = 1, NewVersionMessage = 900;

    /// <summary>Raised with the server's echo and the round-trip time in milliseconds.</summary>
    public static event Action<string, double>? Answered;

    public static event Action<NetState>? StateChanged;

    public static bool IsConnected => Net.IsConnected;

    public static string Address => $"{GameVersion.GetLoginServerInfo().ip}:{GameVersion.GetLoginServerInfo().port}";

    private static NetManager Net => NetManager.GetInstance();

    public static void Connect()
    {
        if (Net.IsConnected)
            return;
        Net.Register<Words>(EchoMessage, static (_, _, _, words) => Answered?.Invoke(words.Text, Stopwatch.GetElapsedTime(words.SentAt).TotalMilliseconds));
        Net.Register<Words>(NewVersionMessage, static (_, _, _, _) => GameUpdate.Run());
        ServerInfo server = GameVersion.GetLoginServerInfo();
        Net.Connect(server.ip, server.port, OnStateChanged);
    }

    public static void Disconnect() => Net.DisConnect((int)ENetStateCustomReason.AccountLogout);

    public static void Say(string text) =>
        Net.Send(EchoMessage, (ushort)GameVersion.GetServerId(), new Words { Text = text, SentAt = Stopwatch.GetTimestamp() }, out _);

    // After a receive error the socket stays open, and counts as connected, until the game closes it.
    private static void OnStateChanged(NetState oldState, NetState newState, ENetStateChangeReason reason, int? customReason)
    {
        if (newState is NetState.State_DisconRecvErr1 or NetState.State_DisconRecvErr2)
            Net.DisConnect((int)ENetStateCustomReason.Clear);
        StateChanged?.Invoke(newState);
    }

    [ProtoContract]
    private sealed class Words
    {
        [ProtoMember(1)] public string Text { get; set; } = "";
        [ProtoMember(2)] public long SentAt { get; set; }
    }
}
