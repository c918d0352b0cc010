using System.Text.Json.Nodes;
using Services.Files;
using Services.Game;

namespace Services.Versions;

/// <summary>Tells each client which versions of the game hold at the moment, and where they are.</summary>
public sealed class VersionService(GameServer game) : IService
{
    public const string Path = "/version", NextPath = "/version/next";

    /// <summary>The message by which the game server tells its players of a new version.</summary>
    public const ushort NewVersionMessage = 900;

    private int number;

    public Traffic Traffic { get; } = new();

    /// <summary>What can be published, the first one first.</summary>
    public List<Release> Releases { get; } = [];

    /// <summary>What clients are told to use.</summary>
    public Release Published => Releases[number];

    /// <summary>Changes each reply before it is sent: a refusal, another strategy, missing fields.</summary>
    public Action<JsonObject>? Change { get; set; }

    public void Map(IEndpointRouteBuilder routes)
    {
        Traffic.Watch(routes).MapGet(Path, (HttpRequest request) => Reply("http://" + request.Host));
        routes.MapPost(NextPath, (bool tell) => Publish((number + 1) % Releases.Count, tell));
    }

    /// <summary>Publishes a release and, if wanted, tells everybody who plays.</summary>
    public void Publish(int release, bool tell)
    {
        number = release;
        if (!tell)
            return;
        foreach (GameClient client in game.Clients)
            client.Send(new GameMessage(NewVersionMessage, 0, 0, []));
    }

    /// <summary>Where clients find the packages, for services at an address.</summary>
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
