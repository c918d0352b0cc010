using System.Collections.Concurrent;
using System.Net;
using System.Net.Sockets;

namespace Services.Game;

/// <summary>The game's TCP server. By default it echoes every message.</summary>
public sealed class GameServer : IDisposable
{
    private readonly TcpListener listener = new(IPAddress.Loopback, 0);
    private readonly ConcurrentQueue<GameClient> clients = new();

    public GameServer()
    {
        listener.Start();
        // Accept on the thread pool: a test's main thread runs continuations only while it steps frames.
        Task.Run(Accept);
    }

    public string Host => IPAddress.Loopback.ToString();

    public int Port => ((IPEndPoint)listener.LocalEndpoint).Port;

    /// <summary>All clients that have ever connected, oldest first.</summary>
    public IReadOnlyList<GameClient> Clients => [.. clients];

    /// <summary>Handles each received message, on a thread-pool thread.</summary>
    public Action<GameClient, GameMessage> Answer { get; set; } = static (client, message) => client.Send(message);

    public void Dispose()
    {
        listener.Dispose();
        foreach (GameClient client in clients)
            client.Cut();
    }

    private async Task Accept()
    {
        try
        {
            while (true)
            {
                var client = new GameClient(await listener.AcceptSocketAsync());
                clients.Enqueue(client);
                _ = client.Run((from, message) => Answer(from, message));
            }
        }
        catch (Exception e) when (e is SocketException or ObjectDisposedException)
        {
            // Dispose has closed the listener.
        }
    }
}
