using System.Net;
using System.Net.Sockets;
using System.Text;

namespace Engine.Tests.Web;

/// <summary>A minimal HTTP server that records each request and replies with the raw bytes that a callback returns.</summary>
internal sealed class SmallServer : IDisposable
{
    private readonly TcpListener listener = new(IPAddress.Loopback, 0);
    private readonly Func<string, byte[]?> answer;

    public SmallServer(Func<string, byte[]?> answer)
    {
        this.answer = answer;
        listener.Start();
        _ = Serve();
    }

    public string Address => $"http://127.0.0.1:{((IPEndPoint)listener.LocalEndpoint).Port}";

    /// <summary>The requests, each with its body.</summary>
    public List<string> Requests { get; } = [];

    public static byte[] Reply(string head, byte[]? body = null) =>
        [.. Encoding.UTF8.GetBytes($"HTTP/1.1 {head}\r\nContent-Length: {body?.Length ?? 0}\r\nConnection: close\r\n\r\n"), .. body ?? []];

    public void Dispose() => listener.Dispose();

    private async Task Serve()
    {
        try
        {
            while (true)
                _ = Talk(await listener.AcceptTcpClientAsync().ConfigureAwait(false));
        }
        catch (Exception e) when (e is SocketException or ObjectDisposedException)
        {
            // The listener was disposed at the end of the test.
        }
    }

    private async Task Talk(TcpClient client)
    {
        using (client)
        {
            NetworkStream stream = client.GetStream();
            var received = new MemoryStream();
            byte[] buffer = new byte[4096];
            string text = "";
            while (!IsWhole(text))
            {
                int count = await stream.ReadAsync(buffer).ConfigureAwait(false);
                if (count == 0)
                    return;
                received.Write(buffer, 0, count);
                text = Encoding.Latin1.GetString(received.ToArray());
            }

            lock (Requests)
                Requests.Add(Encoding.UTF8.GetString(received.ToArray()));
            // Null means no response: keep the connection open until the client times out.
            if (answer(text) is { } bytes)
                await stream.WriteAsync(bytes).ConfigureAwait(false);
            else
                await stream.ReadAsync(buffer).ConfigureAwait(false);
        }
    }

    private static bool IsWhole(string text)
    {
        int end = text.IndexOf("\r\n\r\n", StringComparison.Ordinal);
        if (end < 0)
            return false;
        int at = text.IndexOf("Content-Length: ", StringComparison.Ordinal);
        int length = at < 0 ? 0 : int.Parse(text[(at + 16)..text.IndexOf('\r', at)]);
        return text.Length >= end + 4 + length;
    }
}
