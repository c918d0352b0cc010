using System.Net;
using System.Net.Sockets;
using Engine.Application;

namespace QUONNetwork;

/// <summary>The socket and receive buffer of one connection attempt.</summary>
internal sealed class ServerLink(IPEndPoint server)
{
    public Socket Socket { get; } = new(server.AddressFamily, SocketType.Stream, ProtocolType.Tcp);

    public FrameDecoder Decoder { get; } = new();

    public async Task Connect()
    {
        // Not ConnectAsync: after any async call, a socket wakes an extra thread whenever data arrives.
        await Task.Run(() => Socket.Connect(server)).ConfigureAwait(false);
        Socket.Blocking = false;
        Socket.ReceiveTimeout = QUONNetDefine.SocketReceiveTimeout;
        Socket.SendTimeout = QUONNetDefine.SocketSendTimeout;
        Socket.SendBufferSize = ThreadReviceNet.SYS_SEND_BUF_SIZE;
    }

    public void Close()
    {
        try
        {
            if (Socket.Connected)
                Socket.Shutdown(SocketShutdown.Both);
        }
        catch (Exception e)
        {
            Log.Warning("Shutdown Exception: " + e.Message);
        }

        try
        {
            Socket.Close();
        }
        catch (Exception e)
        {
            Log.Warning("_Socket Close: " + e.Message);
        }
    }
}
