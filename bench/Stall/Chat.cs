using Engine.Hosting;
using Plugins.ORVKStageWebSocketSDK;

namespace Bench.Stall;

/// <summary>2,000 chat frames a second, which arrive in 20 bursts.</summary>
internal sealed class Chat : IGamePart, IMessageHandlerProto, IDisposable
{
    private const int FramesPerBurst = 3;

    private static readonly byte[] request = [1];

    private readonly ChatServer server = new(100);
    private int received;

    public Chat(HeadlessHost host) => server.ConnectSession(host, this);

    public string Summary => $"{received:N0} chat frames";

    public void Step(int frame)
    {
        if (frame % FramesPerBurst == 0)
            SessionManager.Instance.SendAsync(request);
    }

    public void OnProtoMessage(byte[] proData) => received++;

    public void Dispose() => server.Dispose();
}
