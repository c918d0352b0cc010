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

    /// <summary>The open sessions, oldest first.</summary>
    public IReadOnlyList<GatewaySession> Sessions => [.. sessions.Values.OrderBy(session => session.Number)];

    /// <summary>Records the websocket handshakes and injects faults into them.</summary>
    public Traffic Traffic { get; } = new();

    public void Map(IEndpointRouteBuilder routes) => Traffic.Watch(routes).MapGet(Path, Serve);

    /// <summary>Pushes a mail message, given as JSON, to every session of a user.</summary>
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
            await session.Run(HandleFrame);
        }
        finally
        {
            sessions.TryRemove(number, out _);
        }
    }

    // The timestamp's age isn't checked, because clients reconnect with their original query.
    private static bool Signed(IQueryCollection query) =>
        query["sign"] == ServiceKeys.Digest(ServiceKeys.Digest($"{query["app-id"]}{query["user-id"]}") + query["sign-time"]);

    private void HandleFrame(GatewaySession session, byte[] frame)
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
            Broadcast(session, envelope.Type, message);
    }

    /// <summary>Assigns a chat message its id and time and sends it to all sessions. The sender's copy serves as the acknowledgement.</summary>
    private void Broadcast(GatewaySession sender, int type, PvMessage message)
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
