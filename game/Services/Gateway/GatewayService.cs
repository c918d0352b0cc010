using System.Collections.Concurrent;
using Google.Protobuf;
using Google.Protobuf.WellKnownTypes;
using Tidewell;

namespace Services.Gateway;

/// <summary>The realtime gateway: signed websocket sessions, chat between them, and pushes of the other services.</summary>
public sealed class GatewayService : IService
{
    public const string Path = "/v2/gateway/ws";

    private readonly ConcurrentDictionary<int, GatewaySession> sessions = new();
    private int lastSession;
    private long lastMessage;

    /// <summary>Everybody who is connected, the first one first.</summary>
    public IReadOnlyList<GatewaySession> Sessions => [.. sessions.Values.OrderBy(session => session.Number)];

    /// <summary>Who knocked, and the faults at the door.</summary>
    public Traffic Traffic { get; } = new();

    public void Map(IEndpointRouteBuilder routes) => Traffic.Watch(routes).MapGet(Path, Serve);

    /// <summary>Pushes a mail message, JSON text, to every session of a user.</summary>
    public void PushMail(string userId, string json) => Push(userId, "mail", 0, new PvMailJson { Data = json });

    private void Push(string userId, string module, int type, IMessage content)
    {
        foreach (GatewaySession session in Sessions.Where(session => session.UserId == userId))
            session.Send(Envelope(module, type, content));
    }

    private async Task Serve(HttpContext context)
    {
        if (!context.WebSockets.IsWebSocketRequest || !Signed(context.Request.Query))
        {
            context.Response.StatusCode = StatusCodes.Status403Forbidden;
            return;
        }

        int number = Interlocked.Increment(ref lastSession);
        var session = new GatewaySession(number, context, await context.WebSockets.AcceptWebSocketAsync());
        sessions[number] = session;
        session.Send(Envelope("net", 3, new PvCommandInfo { Type = 1 }));
        try
        {
            await session.Run(Take);
        }
        finally
        {
            sessions.TryRemove(number, out _);
        }
    }

    // The sign time may be old: clients reconnect with their first query.
    private static bool Signed(IQueryCollection query) =>
        query["sign"] == ServiceKeys.Digest(ServiceKeys.Digest($"{query["app-id"]}{query["user-id"]}") + query["sign-time"]);

    private void Take(GatewaySession session, byte[] frame)
    {
        PvData envelope;
        try
        {
            envelope = PvData.Parser.ParseFrom(frame);
        }
        catch (InvalidProtocolBufferException)
        {
            return;
        }

        if (envelope is { Module: "net", Type: -1 })
            session.CountHeartbeat();
        else if (envelope.Module == "chat" && envelope.Data?.TryUnpack(out PvMessage message) == true)
            Spread(session, envelope.Type, message);
    }

    /// <summary>Gives a message its number and time and sends it to everybody. The sender's own copy tells it that the message has arrived.</summary>
    private void Spread(GatewaySession sender, int type, PvMessage message)
    {
        message.MsgId = message.SeqId = Interlocked.Increment(ref lastMessage);
        message.ServerTime = DateTimeOffset.UtcNow.ToUnixTimeMilliseconds();
        message.SenderUserId = sender.UserId;
        byte[] frame = Envelope("chat", type, message);
        foreach (GatewaySession session in Sessions)
            session.Send(frame);
    }

    private static byte[] Envelope(string module, int type, IMessage content) =>
        new PvData { RequestId = Guid.NewGuid().ToString(), Module = module, Type = type, Data = Any.Pack(content) }.ToByteArray();
}
