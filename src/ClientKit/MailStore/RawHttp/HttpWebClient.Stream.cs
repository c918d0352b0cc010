using System.Net.Sockets;
using Engine.Application;

namespace Plugins.ORVKStageMailSDK;

internal partial class HttpWebClient
{
    private TcpClient? connecting;
    private int failedAttempts;
    /// <summary>Lets a pending reconnect see that the owner has closed the client since.</summary>
    private int closeCount;

    /// <summary>Further attempts after a failed connect; 0 or less means no limit.</summary>
    public int Retries { get; set; } = 3;

    /// <summary>Seconds between two attempts.</summary>
    public int RetryInterval { get; set; } = 5;

    /// <summary>Starts stream mode: connects in the background, and again whenever the server ends the connection.</summary>
    public void Connect()
    {
        lock (gate)
        {
            if (Connected || connecting != null)
                return;
            TcpClient client = NewTcpClient();
            connecting = client;
            client.ConnectAsync(ServerAddress, Port).ContinueWith(attempt => HandleTcpServerConnected(client, attempt), TaskScheduler.Default);
        }
    }

    /// <summary>Starts writing the bytes. A write that fails is logged and closes the connection.</summary>
    public void Send(byte[] datagram)
    {
        ArgumentNullException.ThrowIfNull(datagram);
        RawConnection target = ConnectionOrThrow($"{TAG} {NotConnected}");
        HandleDatagramWritten(target, datagram).Forget();
    }

    public void Send(string datagram)
    {
        ArgumentNullException.ThrowIfNull(datagram);
        Send(Encoding.GetBytes(datagram));
    }

    /// <summary>Completes a read of stream mode and starts the next one.</summary>
    protected virtual void HandleDatagramReceived(IAsyncResult ar) => StoreLog.Catch(TAG + "::HandleDatagramReceived err:", () =>
    {
        var source = (RawConnection)ar.AsyncState!;
        byte[] chunk = source.EndRead(ar);
        if (chunk.Length == 0)
        {
            Reconnect(source);
            return;
        }

        mDatagramReceived?.Invoke(this, new TcpDatagramReceivedEventArgs<byte[]>(source.Client, chunk));
        mPlaintextReceived?.Invoke(this, new TcpDatagramReceivedEventArgs<string>(source.Client, source.Decode(chunk, Encoding)));
        lock (gate)
        {
            if (source == connection)
                source.BeginRead(HandleDatagramReceived);
        }
    });

    private void HandleTcpServerConnected(TcpClient client, Task attempt)
    {
        lock (gate)
        {
            if (client != connecting)
                return;
            connecting = null;
            int closesBefore = closeCount;
            try
            {
                attempt.GetAwaiter().GetResult();
                DropConnection();
                connection = new RawConnection(client);
                mServerConnected?.Invoke(this, new TcpServerConnectedEventArgs(ServerAddress, Port));
                failedAttempts = 0;
                connection?.BeginRead(HandleDatagramReceived);
            }
            catch (Exception e)
            {
                client.Dispose();
                DropConnection();
                RetryOrGiveUp(e, closesBefore);
            }
        }
    }

    private void RetryOrGiveUp(Exception failure, int closesBefore)
    {
        if (Retries > 0 && ++failedAttempts > Retries)
        {
            // A handler may close the client, which resets the count.
            int attempts = failedAttempts;
            StoreLog.Catch(TAG + "::HandleTcpServerConnected err:",
                () => mServerExceptionOccurred?.Invoke(this, new TcpServerExceptionOccurredEventArgs(ServerAddress, Port, failure)));
            StoreLog.Error($"{TAG}::HandleTcpServerConnected Connect to server with retry {attempts} failed, err:{failure}");
            return;
        }

        Task.Delay(TimeSpan.FromSeconds(Math.Max(RetryInterval, 0))).ContinueWith(_ => ConnectUnlessClosed(closesBefore), TaskScheduler.Default).Forget();
    }

    private async Task HandleDatagramWritten(RawConnection target, byte[] datagram)
    {
        try
        {
            await target.Stream.WriteAsync(datagram).ConfigureAwait(continueOnCapturedContext: false);
        }
        catch (Exception e) when (e is IOException or ObjectDisposedException)
        {
            StoreLog.Error($"{TAG}::HandleDatagramWritten err:{e}");
            Reconnect(target);
        }
    }

    private void Reconnect(RawConnection ended)
    {
        lock (gate)
        {
            if (ended != connection)
                return;
            // One more than this means that a handler of the disconnected event has closed the client.
            int withThisClose = closeCount + 1;
            Close();
            ConnectUnlessClosed(withThisClose);
        }
    }

    private void ConnectUnlessClosed(int expectedCloseCount)
    {
        lock (gate)
        {
            if (closeCount == expectedCloseCount)
                Connect();
        }
    }

    private void StopConnecting()
    {
        closeCount++;
        failedAttempts = 0;
        connecting?.Dispose();
        connecting = null;
    }
}
