/*
 * Wraps data or a refusal in one JSON object, so that clients always find the same three keys. A
 * refusal has a null "data", and its 403 stands only in the body: the HTTP status stays 200.
 */
using System.Text.Encodings.Web;
using System.Text.Json;
using System.Text.Json.Nodes;

namespace Services;

/// <summary>Builds the JSON replies of the client-kit services: "code" (1 for success), "message" and "data".</summary>
public static class Reply
{
    private static readonly JsonSerializerOptions style = new() { Encoder = JavaScriptEncoder.UnsafeRelaxedJsonEscaping };

    /// <summary>
    /// The data object becomes a child of the reply, and a JSON node can have only one parent, so
    /// pass a new object each time.
    /// </summary>
    public static IResult Data(JsonObject data, int code = 1, string message = "ok") => Write(code, message, data);

    public static IResult Refused(string reason) => Write(403, reason, null);

    private static IResult Write(int code, string message, JsonObject? data) => Results.Text(
        new JsonObject { ["code"] = code, ["message"] = message, ["data"] = data }.ToJsonString(style), "application/json");
}
