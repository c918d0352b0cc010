using System.Text.Json.Nodes;
using Services.Files;
using Services.Game;

namespace Services.Versions;

/// <summary>Serves the version check: the published versions, their download URLs and the game server's address.</summary>
public sealed class VersionService(GameServer game) : IService
{
    public const string Path = "/version", NextPath = "/version/next";

    /// <summary>The id of the game-server message that announces a new version.</summary>
    public const ushort NewVersionMessage = 900;

    private int publishedIndex;

    public Traffic Traffic { get; } = new();

    /// <summary>The releases that can be published. The first one is published initially.</summary>
    public List<Release> Releases { get; } = [];

    /// <summary>The release that the version check currently returns.</summary>
    public Release Published => Releases[publishedIndex];

    /// <summary>Modifies each reply before it is sent, for example to refuse, change the update strategy or remove fields.</summary>
    public Action<JsonObject>? Change { get; set; }

    public void Map(IEndpointRouteBuilder routes)
    {
        Traffic.Watch(routes).MapGet(Path, (HttpRequest request) => Reply("http://" + request.Host));
        routes.MapPost(NextPath, (bool notify) => Publish((publishedIndex + 1) % Releases.Count, notify));
    }

    /// <summary>Publishes the release with the given index and optionally notifies all connected game clients.</summary>
    public void Publish(int release, bool notify)
    {
        publishedIndex = release;
        if (!notify)
            return;
        foreach (GameClient client in game.Clients)
            client.Send(new GameMessage(NewVersionMessage, 0, 0, []));
    }

    /// <summary>Returns the package download URL for the given base URL of the services.</summary>
    public static string ContentAt(string services) => services + FileService.PathOf("").TrimEnd('/');

    private IResult Reply(string services)
    {
        var reply = new JsonObject
        {
            ["retCode"] = 0,
            ["retMsg"] = "",
            ["data"] = new JsonObject
            {
                ["gateWayHost"] = new JsonArray(game.Host),
                ["gateWayTcpPort"] = game.Port,
                ["serverId"] = 1,
                ["resVersion"] = Published.Resources,
                ["confVersion"] = Published.Configuration,
                ["protoVersion"] = "1",
                ["resDownloadUrl"] = ContentAt(services),
                ["confDownloadUrl"] = ContentAt(services),
                ["appUpdateStrategy"] = 0,
            },
        };
        Change?.Invoke(reply);
        return Results.Text(reply.ToJsonString(), "application/json");
    }
}
