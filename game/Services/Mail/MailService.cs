using System.Collections.Concurrent;
using System.Globalization;
using System.Text.Encodings.Web;
using System.Text.Json;
using System.Text.Json.Serialization;
using Services.Gateway;

namespace Services.Mail;

/// <summary>Serves both mail clients from one in-memory mailbox per role, and pushes changes through the gateway.</summary>
public sealed class MailService : IService
{
    public const string Path = "/mail-service-client/";

    /// <summary>A reply that refuses any command, for <see cref="Traffic.Answer"/>.</summary>
    public const string Refusal = """{"retCode":"refused"}""";

    internal static readonly JsonSerializerOptions Style = new(JsonSerializerDefaults.Web)
    {
        Encoder = JavaScriptEncoder.UnsafeRelaxedJsonEscaping,
        DefaultIgnoreCondition = JsonIgnoreCondition.WhenWritingNull,
    };

    private readonly ServiceKeys keys;
    private readonly GatewayService gateway;
    private readonly ConcurrentDictionary<long, Mailbox> mailboxes = new();
    private readonly Dictionary<string, Func<MailRequest, object?>> commands;

    public MailService(ServiceKeys keys, GatewayService gateway)
    {
        this.keys = keys;
        this.gateway = gateway;
        var queries = new MailQueries(this);
        var changes = new MailChanges(this);
        var sending = new MailSending(this);
        commands = new()
        {
            ["get-red-point"] = RedPoint,
            ["get-mail-paging"] = queries.Page,
            ["get-mail-lock"] = queries.LockedPage,
            ["get-updated-mail-list"] = queries.Updated,
            ["get-mail-time"] = queries.Times,
            ["get-mail-init"] = queries.Initial,
            ["get-mail-content"] = queries.Contents,
            ["update-read-status"] = changes.MarkRead,
            ["update-lock-status"] = changes.SetLock,
            ["update-order-value"] = changes.SetOrder,
            ["update-del-status"] = changes.Delete,
            ["delete-has-read"] = changes.DeleteRead,
            ["send-user-mail"] = sending.Send,
            ["send-statistic-mail"] = sending.SendStatistics,
            ["reply-statistic-mail"] = sending.Answer,
            ["get-statistic-info"] = sending.Count,
        };
        Traffic = commands.Keys.ToDictionary(command => command, _ => new Traffic());
        foreach (long roleId in SampleMailbox.Roles)
            SampleMailbox.Fill(Mailbox(roleId));
    }

    /// <summary>Raised with the role and the JSON text of every push, on the thread that caused it, also when the role has no gateway session.</summary>
    public event Action<long, string>? Pushed;

    /// <summary>The calls and the faults of each command, by its name.</summary>
    public IReadOnlyDictionary<string, Traffic> Traffic { get; }

    /// <summary>Fault: "get-mail-content" leaves out the ids for which this is true. The content network still has them.</summary>
    public Func<string, bool>? OmitContent { get; set; }

    /// <summary>Fault: gzip replies lack this many bytes at their end, and Content-Length agrees with that.</summary>
    public int MissingGzipBytes { get; set; }

    internal IEnumerable<Mailbox> Mailboxes => mailboxes.Values;

    /// <summary>A role's mailbox; empty at first, except for the roles of <see cref="SampleMailbox"/>.</summary>
    public Mailbox Mailbox(long roleId) => mailboxes.GetOrAdd(roleId, id => new Mailbox(id));

    /// <summary>Adds mails to a mailbox, then pushes "mail-new" and "redPointCount".</summary>
    /// <returns>The mails as stored.</returns>
    public MailRecord[] Deliver(long roleId, params MailRecord[] mails)
    {
        MailRecord[] stored = [.. mails.Select(Mailbox(roleId).Add)];
        Push(roleId, new { type = "mail", @event = "mail-new", param = stored.Select(mail => mail.ToWire()) });
        PushRedPoint(roleId);
        return stored;
    }

    public void PushUpdate(long roleId, params string[] mailIds) => Push(roleId, new { type = "mail", @event = "mail-update", param = mailIds });

    public void PushRedPoint(long roleId)
    {
        ILookup<int, MailRecord> byType = Mailbox(roleId).Mails.Where(mail => mail.IsInInbox).ToLookup(mail => mail.MailType);
        Dictionary<int, int> unreadCount = byType.ToDictionary(type => type.Key, type => type.Count(mail => !mail.ReadStatus));
        var param = new { countByType = byType.ToDictionary(type => type.Key, type => type.Count()), unreadCount, unreadSum = unreadCount.Values.Sum() };
        Push(roleId, new { type = "mail", @event = "redPointCount", param });
    }

    // One route for all commands: the first request compiles every route, and each test that starts the services pays for that.
    public void Map(IEndpointRouteBuilder routes) => routes.MapPost(Path + "{name}", async (string name, HttpRequest request) =>
        commands.TryGetValue(name, out Func<MailRequest, object?>? command)
            ? await Traffic[name].Serve(request.HttpContext, async () => Write(request, await Run(command, request)))
            : Results.NotFound());

    private async Task<object> Run(Func<MailRequest, object?> command, HttpRequest http)
    {
        try
        {
            MailRequest? request = await JsonSerializer.DeserializeAsync<MailRequest>(http.Body, Style);
            if (request == null || !IsSigned(request, http.Query))
                return new { retCode = "wrong signature" };
            return new { retCode = "succ", order = 0, data = command(request) };
        }
        catch (Exception e) when (e is MailRefusedException or JsonException)
        {
            return new { retCode = e.Message };
        }
    }

    // The timestamp may be old: the live client signs its bodies once per process. Only the live client sends a query.
    private bool IsSigned(MailRequest request, IQueryCollection query) =>
        request.Sign == ServiceKeys.Digest(request.AppId + request.Timestamp + keys.ApiSecret) && (query.Count == 0 || keys.Signed(query));

    private IResult Write(HttpRequest request, object reply)
    {
        byte[] body = JsonSerializer.SerializeToUtf8Bytes(reply, Style);
        if (request.Headers.AcceptEncoding.ToString().Contains("gzip", StringComparison.OrdinalIgnoreCase))
        {
            request.HttpContext.Response.Headers.ContentEncoding = "gzip";
            body = Gzip.Pack(body)[..^MissingGzipBytes];
        }

        return Results.Bytes(body, "application/json; charset=utf-8");
    }

    private object? RedPoint(MailRequest request)
    {
        PushRedPoint(request.RoleId);
        return null;
    }

    private void Push(long roleId, object message)
    {
        string json = JsonSerializer.Serialize(message, Style);
        gateway.PushMail(roleId.ToString(CultureInfo.InvariantCulture), json);
        Pushed?.Invoke(roleId, json);
    }
}
