/*
 * Plays one user of a SessionManager: Connect turns each session callback into an entry in Events,
 * Say sends a text packed as a chat frame, and OnProtoMessage parses incoming bytes into Frames.
 */
using Google.Protobuf;
using Google.Protobuf.WellKnownTypes;
using Plugins.ORVKStageWebSocketSDK;
using Tidewell;

namespace ClientKit.Tests.Realtime;

/// <summary>A test user who records the session's callbacks and binary frames.</summary>
internal sealed class Player(SessionManager session, string id) : IMessageHandlerProto
{
    public List<string> Events { get; } = [];
    public List<PvData> Frames { get; } = [];
    /// <summary>
    /// Evaluated anew at each enumeration, so it also covers frames that arrive later.
    /// </summary>
    public IEnumerable<string> Chat => Frames.Where(frame => frame.Module == "chat").Select(frame => frame.Data.Unpack<PvMessage>().Content);

    public void Connect() => session.Connect(null, "app", id, 7, () => Events.Add("connected"), () => Events.Add("reconnected"),
        () => Events.Add("failed"), () => Events.Add("closed"), () => Events.Add("logged in"));

    public void Say(string text) => session.SendAsync(
        new PvData { Module = "chat", Type = 1, Data = Any.Pack(new PvMessage { Content = text }) }.ToByteArray());

    public void OnProtoMessage(byte[] proData) => Frames.Add(PvData.Parser.ParseFrom(proData));
}
