using System.Net;
using System.Net.Sockets;

namespace Plugins.ORVKStageMailSDK;

/// <summary>The server that an event of <see cref="HttpWebClient"/> is about.</summary>
internal abstract class TcpServerEventArgs(IPAddress ipAddress, int port) : EventArgs
{
    public IPAddress Address { get; } = ipAddress ?? throw new ArgumentNullException(nameof(ipAddress));

    public int Port { get; } = port;

    public override string ToString() => FormattableString.Invariant($"{Address}:{Port}");
}

internal sealed class TcpServerConnectedEventArgs(IPAddress ipAddress, int port) : TcpServerEventArgs(ipAddress, port);

internal sealed class TcpServerDisconnectedEventArgs(IPAddress ipAddress, int port) : TcpServerEventArgs(ipAddress, port);

internal sealed class TcpServerExceptionOccurredEventArgs(IPAddress ipAddresses, int port, Exception innerException) : TcpServerEventArgs(ipAddresses, port)
{
    public Exception Exception { get; } = innerException;
}

internal sealed class TcpDatagramReceivedEventArgs<T>(TcpClient tcpClient, T datagram) : EventArgs
{
    public TcpClient TcpClient { get; } = tcpClient;

    public T Datagram { get; } = datagram;
}
