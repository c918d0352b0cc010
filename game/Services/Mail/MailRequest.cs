using System.Text.Json;

namespace Services.Mail;

/// <summary>The body of a command, the same for both mail clients.</summary>
internal sealed record MailRequest(string? AppId, string? Timestamp, string? Sign, long RoleId, JsonElement Param)
{
    /// <exception cref="JsonException">The parameter is missing or has another shape.</exception>
    public T Read<T>() => (Param.ValueKind == JsonValueKind.Object ? Param.Deserialize<T>(MailService.Style) : default)
        ?? throw new JsonException("The request has no param object.");
}
