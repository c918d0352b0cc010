/*
 * Answers the configuration POST with one JSON object that tells the client where the services are
 * and which text files to expect. Map checks the signature, joins the user's record with the
 * output of CommonData, lets Change edit the result and wraps it with Code. Both base URLs come
 * from the request's Host header, so they repeat the address the client used.
 */
using System.Text.Json.Nodes;
using Services.Texts;
using Services.Users;

namespace Services.Configuration;

/// <summary>Serves the remote configuration: the URLs of the other services, the API secret and the settings of each SDK module.</summary>
public sealed class ConfigurationService(ServiceKeys keys, UserService users, TextService texts) : IService
{
    public Traffic Traffic { get; } = new();

    /// <summary>The "code" of each reply; any value but 1 means failure.</summary>
    public int Code { get; set; } = 1;

    /// <summary>Changes the data of each reply before it is sent.</summary>
    public Action<JsonObject>? Change { get; set; }

    public void Map(IEndpointRouteBuilder routes) => Traffic.Watch(routes).MapPost("/v2/configuration/client/get", (HttpRequest request) =>
    {
        IQueryCollection query = request.Query;
        string user = query["u"].ToString();
        // The signature nests two digests: with a=1, u=2 and t=3 it must equal Digest(Digest("12")
        // + "3"). A missing parameter counts as empty text.
        if (query["s"] != ServiceKeys.Digest(ServiceKeys.Digest($"{query["a"]}{user}") + query["t"]))
            return Reply.Refused("wrong signature");

        var data = new JsonObject
        {
            ["chat"] = new JsonObject(),
            ["commondata"] = CommonData("http://" + request.Host, "ws://" + request.Host),
            ["community"] = new JsonObject(),
            ["friend"] = new JsonObject(),
            ["mail"] = new JsonObject(),
            ["net"] = new JsonObject(),
            ["pictureupload"] = new JsonObject(),
            ["userInfo"] = users.Record(user),
        };
        // Runs on the finished object, so a handler can replace or remove any key, including the
        // URLs.
        Change?.Invoke(data);
        return Reply.Data(data, Code);
    });

    private JsonObject CommonData(string web, string socket) => new()
    {
        ["serverApiUrl"] = web,
        ["webSocketUrl"] = socket + "/v2/gateway/ws",
        ["serverApiSecret"] = keys.ApiSecret,
        ["errorConfig"] = new JsonObject
        {
            ["md5"] = ServiceKeys.Digest(texts.ErrorTips),
            ["url"] = web + TextService.ErrorTipsPath,
            ["version"] = texts.ErrorTipsVersion,
        },
        ["localizationResourceMd5"] = ServiceKeys.Digest(texts.Archive),
        ["localizationResourceUrl"] = web + TextService.ArchivePath,
        ["localizationResourceVersion"] = texts.ArchiveVersion,
    };
}
