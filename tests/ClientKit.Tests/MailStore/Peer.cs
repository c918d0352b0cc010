using System.Net;
using System.Net.Sockets;
using System.Text;

namespace ClientKit.Tests.MailStore;

/// <summary>A loopback server whose bytes the test reads and writes itself, one connection at a time.</summary>
internal sealed class Peer : IDisposable
{
    public static readonly TimeSpan Timeout = TimeSpan.FromSeconds(Waiting.Timeout);

    private readonly TcpListener listener = new(IPAddress.Loopback, 0);
    private Socket? connection;

    public Peer() => listener.Start();

    public int Port => ((IPEndPoint)listener.LocalEndpoint).Port;

    /// <summary>Runs a blocking call on a thread of its own. The function that it returns waits for the result, or rethrows.</summary>
    public static Func<T> Begin<T>(Func<T> call)
    {
        Task<T> task = Task.Factory.StartNew(call, CancellationToken.None, TaskCreationOptions.LongRunning, TaskScheduler.Default);
        return () => task.WaitAsync(Timeout).GetAwaiter().GetResult();
    }

    public void Accept()
    {
        HangUp();
        connection = listener.AcceptSocketAsync().WaitAsync(Timeout).GetAwaiter().GetResult();
        connection.NoDelay = true;
        connection.ReceiveTimeout = (int)Timeout.TotalMilliseconds;
    }

    /// <summary>Reads up to and including the text, one character a byte.</summary>
    public string ReadUntil(string end)
    {
        string text = "";
        byte[] next = new byte[1];
        while (!text.EndsWith(end, StringComparison.Ordinal) && connection!.Receive(next) == 1)
            text += (char)next[0];
        return text;
    }

    public void Write(string text) => connection!.Send(Encoding.Latin1.GetBytes(text));

    public void HangUp() => connection?.Dispose();

    public void Dispose()
    {
        HangUp();
        listener.Dispose();
    }
}
