using System.Collections.Concurrent;
using System.Net;
using System.Net.Sockets;
using System.Text;

namespace Plugins.ORVKStageMailSDK;

/// <summary>
/// An HTTP/1.1 client directly on TCP. Use a client in one of two modes: one request at a time (<see cref="GetResponseStream"/>),
/// or as a stream that reconnects by itself (<see cref="Connect"/>). Events are raised on thread-pool threads.
/// </summary>
internal partial class HttpWebClient : IDisposable
{
    public const string TAG = "HttpWebClient";

    public static readonly ConcurrentDictionary<string, Uri> mCatchDnsToUri = new();

    private const string NotConnected = "This client has not connected to server.";

    private readonly object gate = new();
    private RawConnection? connection;
    private int timeout;
    private bool isDisposed;

    /// <param name="remoteAddress">An IP address, or a URL whose host is looked up now and whose port is ignored.</param>
    /// <param name="remotePort">The server's port.</param>
    public HttpWebClient(string remoteAddress, int remotePort)
    {
        Port = remotePort;
        if (IPAddress.TryParse(remoteAddress, out IPAddress? address))
        {
            Addresses = address;
            return;
        }

        Uri url = mCatchDnsToUri.GetOrAdd(remoteAddress, text => new Uri(text, UriKind.Absolute));
        // The lookup of an empty host, as in a file path, would answer with this machine.
        ArgumentException.ThrowIfNullOrEmpty(url.DnsSafeHost, nameof(remoteAddress));
        Addresses = Dns.GetHostAddresses(url.DnsSafeHost).First();
        AbsolutePath = url.AbsolutePath;
    }

    public event EventHandler<TcpDatagramReceivedEventArgs<byte[]>>? mDatagramReceived;
    public event EventHandler<TcpDatagramReceivedEventArgs<string>>? mPlaintextReceived;
    public event EventHandler<TcpServerConnectedEventArgs>? mServerConnected;
    public event EventHandler<TcpServerDisconnectedEventArgs>? mServerDisconnected;
    /// <summary>Stream mode has given up connecting.</summary>
    public event EventHandler<TcpServerExceptionOccurredEventArgs>? mServerExceptionOccurred;

    /// <summary>Null once the client is disposed.</summary>
    public IPAddress? Addresses { get; private set; }

    public int Port { get; }

    public Encoding Encoding { get; set; } = Encoding.Default;

    public bool Connected => connection?.Client.Connected == true;

    /// <summary>Milliseconds for sending, and for waiting for a reply; 0 means no limit.</summary>
    public int TimeOut
    {
        get => timeout;
        set
        {
            lock (gate)
            {
                timeout = value;
                if (connection != null)
                    ApplyTimeout(connection.Client);
            }
        }
    }

    /// <summary>Ends the connection, and in stream mode the reconnecting. The client can connect again.</summary>
    public virtual void Close()
    {
        lock (gate)
        {
            StopConnecting();
            ContentData = null;
            lateReplies = 0;
            if (connection == null)
                return;
            DropConnection();
            RaiseServerDisconnected();
        }
    }

    public virtual void Dispose()
    {
        Dispose(disposing: true);
        GC.SuppressFinalize(this);
    }

    protected virtual void Dispose(bool disposing)
    {
        if (isDisposed)
            return;
        if (disposing)
        {
            try
            {
                Close();
                mStream.Dispose();
            }
            catch (Exception e)
            {
                StoreLog.Error($"{TAG}::Dispose err:{e}");
                return;
            }

            Addresses = null;
            mDatagramReceived = null;
            mPlaintextReceived = null;
            mServerConnected = null;
            mServerDisconnected = null;
            mServerExceptionOccurred = null;
        }

        isDisposed = true;
    }

    private IPAddress ServerAddress => Addresses ?? throw new ObjectDisposedException(TAG);

    private TcpClient NewTcpClient()
    {
        var client = new TcpClient(ServerAddress.AddressFamily);
        ApplyTimeout(client);
        return client;
    }

    private void ApplyTimeout(TcpClient client)
    {
        client.ReceiveTimeout = timeout;
        client.SendTimeout = timeout;
    }

    private void DropConnection()
    {
        connection?.Client.Dispose();
        connection = null;
        // Wakes a request that waits for its reply.
        Monitor.PulseAll(gate);
    }

    private RawConnection ConnectionOrThrow(string message)
    {
        if (connection is { Client.Connected: true } open)
            return open;
        RaiseServerDisconnected();
        throw new InvalidOperationException(message);
    }

    private void RaiseServerDisconnected() => mServerDisconnected?.Invoke(this, new TcpServerDisconnectedEventArgs(ServerAddress, Port));
}
