using System.Net;
using System.Net.Sockets;

namespace QUONNetwork;

/// <summary>One attempt to reach the server, and the connection that comes of it.</summary>
internal sealed class ServerLink(IPEndPoint server)
{
    public Socket Socket { get; } = new(server.AddressFamily, SocketType.Stream, ProtocolType.Tcp);

    public FrameCutter Cutter { get; } = new();

    public async Task Connect()
    {
        // A socket that has once worked asynchronously wakes one thread more for all that arrives.
        await Task.Run(() => Socket.Connect(server)).ConfigureAwait(false);
        Socket.Blocking = false;
        Socket.ReceiveTimeout = QUONNetDefine.SocketReceiveTimeout;
        Socket.SendTimeout = QUONNetDefine.SocketSendTimeout;
        Socket.SendBufferSize = ThreadReviceNet.SYS_SEND_BUF_SIZE;
    }
}
