namespace Services.Mail;

/// <summary>Accepts the mail SDK's event-log records. They are kept only as the calls of <see cref="Traffic"/>.</summary>
public sealed class EventLogService : IService
{
    public const string Path = "/public/client_log";

    public Traffic Traffic { get; } = new();

    public void Map(IEndpointRouteBuilder routes) => Traffic.Watch(routes).MapPost(Path, () => Results.Text("""{"message":"success"}""", "application/json"));
}
