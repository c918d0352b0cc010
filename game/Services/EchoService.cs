/*
 * Reads the request body to its end as text and returns it with the method and headers in one JSON
 * object.
 */
using System.Text.Json.Nodes;

namespace Services;

/// <summary>Echoes the request's method, headers and body as JSON.</summary>
public sealed class EchoService : IService
{
    public const string Path = "/echo";

    public Traffic Traffic { get; } = new();

    public void Map(IEndpointRouteBuilder routes) => Traffic.Watch(routes).MapMethods(Path, ["GET", "POST", "PUT"], async (HttpRequest request) =>
    {
        using var reader = new StreamReader(request.Body);
        // A header with several values becomes one string, joined by commas, because
        // StringValues.ToString joins them.
        return Results.Json(new JsonObject
        {
            ["method"] = request.Method,
            ["headers"] = new JsonObject(request.Headers.Select(header => KeyValuePair.Create<string, JsonNode?>(header.Key, header.Value.ToString()))),
            ["body"] = await reader.ReadToEndAsync(),
        });
    });
}
