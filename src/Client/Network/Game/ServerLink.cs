using System.Net;
using System.Net.Sockets;
using Engine.Application;

namespace QUONNetwork;

/// <summary>The socket and receive buffer of one connection attempt.</summary>
internal sealed class ServerLink(string host, int port)
{
    private readonly Lock gate = new();
    private IPEndPoint? server;
    private bool isClosed;

    /// <summary>Null until <see cref="Open"/> has succeeded.</summary>
    public Socket? Socket { get; private set; }

    public FrameDecoder Decoder { get; } = new();

    /// <summary>Whether <see cref="Open"/> has to resolve a host name, which can take many seconds.</summary>
    public bool NeedsLookUp => !string.IsNullOrEmpty(host) && !IPAddress.TryParse(host, out _);

    /// <summary>Resolves the host and creates the socket.</summary>
    public void Open()
    {
        string address = ServerAddress.Find(host);
        server = new IPEndPoint(IPAddress.Parse(address), port);
        Log.Info($"connect hostname == {address}port == {port}");
        lock (gate)
        {
            ObjectDisposedException.ThrowIf(isClosed, this);
            Socket = new Socket(server.AddressFamily, SocketType.Stream, ProtocolType.Tcp);
        }
    }

    public async Task Connect()
    {
        // Not ConnectAsync: after any async call, a socket wakes an extra thread whenever data arrives.
        await Task.Run(() =>
        {
            if (Socket == null)
                Open();
            Socket!.Connect(server!);
        }).ConfigureAwait(false);
        Socket!.Blocking = false;
        Socket.ReceiveTimeout = QUONNetDefine.SocketReceiveTimeout;
        Socket.SendTimeout = QUONNetDefine.SocketSendTimeout;
        Socket.SendBufferSize = ThreadReviceNet.SYS_SEND_BUF_SIZE;
    }

    public void Close()
    {
        lock (gate)
            isClosed = true;
        try
        {
            if (Socket is { Connected: true })
                Socket.Shutdown(SocketShutdown.Both);
        }
        catch (Exception e)
        {
            Log.Warning("Shutdown Exception: " + e.Message);
        }

        try
        {
            Socket?.Close();
        }
        catch (Exception e)
        {
            Log.Warning("_Socket Close: " + e.Message);
        }
    }
}
