using System.Collections.Concurrent;
using System.Text.Json.Nodes;

namespace Services.Users;

/// <summary>Serves user records and the list of destroyed accounts.</summary>
public sealed class UserService(ServiceKeys keys) : IService
{
    public Traffic Traffic { get; } = new();

    /// <summary>Names by user id. An id that is not here has no record.</summary>
    public ConcurrentDictionary<string, string> Names { get; } = new(
        [new("42", "Mira"), new("43", "Oleander"), new("77", "Ann"), new("78", "狼牙")]);

    /// <summary>Marks by user id; 1 means destroyed.</summary>
    public ConcurrentDictionary<string, int> Destroyed { get; } = new();

    /// <summary>The "lastUpdateTime" of every record and the sync time of the destroyed list.</summary>
    public long UpdateTime { get; set; } = 1;

    public void Map(IEndpointRouteBuilder routes)
    {
        routes = Traffic.Watch(routes);
        routes.MapPost("/v2/chat/user/detail_info_list_get", async (HttpRequest request) =>
        {
            if (!keys.Signed(request.Query))
                return Reply.Refused("wrong signature");
            JsonNode? wanted = (await JsonNode.ParseAsync(request.Body))?["userIdList"];
            var found = new JsonObject();
            foreach (string id in wanted?.AsArray().Select(id => (string)id!).Distinct().Where(Names.ContainsKey) ?? [])
                found[id] = Record(id);
            return Reply.Data(found);
        });
        routes.MapPost("/v2/chat/user/destroyed_list", (HttpRequest request) => !keys.Signed(request.Query)
            ? Reply.Refused("wrong signature")
            : Reply.Data(new JsonObject
            {
                ["userList"] = new JsonObject(Destroyed.Select(account => KeyValuePair.Create<string, JsonNode?>(account.Key, account.Value))),
                ["currentSyncTime"] = UpdateTime,
            }));
    }

    /// <summary>Builds a user's record. An id that is not in <see cref="Names"/> gets a generated name.</summary>
    public JsonObject Record(string id) => new()
    {
        ["userId"] = id,
        ["userName"] = Names.GetValueOrDefault(id, "Player " + id),
        ["userLanguage"] = "en",
        ["lastUpdateTime"] = UpdateTime,
    };
}
