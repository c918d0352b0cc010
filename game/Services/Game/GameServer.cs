using System.Collections.Concurrent;
using System.Net;
using System.Net.Sockets;

namespace Services.Game;

/// <summary>The game's server. Until it is told otherwise it answers every message with the same body.</summary>
public sealed class GameServer : IDisposable
{
    private readonly TcpListener listener = new(IPAddress.Loopback, 0);
    private readonly ConcurrentQueue<GameClient> clients = new();

    public GameServer()
    {
        listener.Start();
        // Off the caller's thread: a test's main thread goes on only with the frames that it steps.
        Task.Run(Accept);
    }

    public string Host => IPAddress.Loopback.ToString();

    public int Port => ((IPEndPoint)listener.LocalEndpoint).Port;

    /// <summary>Everybody who has come, the first one first.</summary>
    public IReadOnlyList<GameClient> Clients => [.. clients];

    /// <summary>What is done with a message.</summary>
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
            // The server ends.
        }
    }
}
