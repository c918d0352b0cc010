using System.Net;
using System.Net.Sockets;
using Engine.Application;

namespace QUONNetwork;

/// <summary>The socket and receive buffer of one connection attempt.</summary>
internal sealed class ServerLink(string host, int port)
{
    /// <summary>Usable for both IPv4 and IPv6.</summary>
    public Socket Socket { get; } = new(SocketType.Stream, ProtocolType.Tcp);

    public FrameDecoder Decoder { get; } = new();

    /// <summary>Resolves the host name, which can take many seconds, and tries each of its addresses. Throws an ArgumentException if it has none.</summary>
    public void Connect()
    {
        IPAddress[] addresses = ServerAddress.Find(host);
        Log.Info($"connect hostname == {addresses.FirstOrDefault()}port == {port}");
        Socket.Connect(addresses, port);
        Socket.Blocking = false;
        Socket.ReceiveTimeout = QUONNetDefine.SocketReceiveTimeout;
        Socket.SendTimeout = QUONNetDefine.SocketSendTimeout;
        Socket.SendBufferSize = ThreadReviceNet.SYS_SEND_BUF_SIZE;
        // Otherwise a small message waits until the server has acknowledged the one before it.
        Socket.NoDelay = true;
        if (OperatingSystem.IsLinux())
        {
            // Linux counts each small packet as about a kilobyte until it is acknowledged, so that a short stall would fill the buffer.
            // Limit what waits unsent instead (TCP_NOTSENT_LOWAT).
            Socket.SendBufferSize = 20 * ThreadReviceNet.SYS_SEND_BUF_SIZE;
            Socket.SetRawSocketOption(6, 25, BitConverter.GetBytes(4 * ThreadReviceNet.SYS_SEND_BUF_SIZE));
        }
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
