using System.Text.Json.Nodes;

namespace Plugins.ORVKStageMailSDK;

/// <summary>
/// One start of the store, from <see cref="MailController.InitController"/> to the destroy. Every step and callback keeps the run that it
/// was made in, and reaches the database and the service through it, so that late work cannot touch the next role's mailbox.
/// </summary>
internal sealed class StoreRun(HttpClient? http)
{
    private readonly Lock endLock = new();
    private volatile MailDBManager? database;
    private volatile bool isOver;

    public bool IsOver => isOver;

    public PendingMails PendingMails { get; } = new();

    /// <summary>The pending global notices by their start time. Lock it for every access.</summary>
    public OrderedDictionary<string, JsonObject> GlobalNotices { get; } = [];

    /// <summary>Guarded by the lock of <see cref="GlobalNotices"/>.</summary>
    public bool IsFetchingGlobalMails { get; set; }

    /// <summary>The types whose top-order mails the game already has. Lock it around the top-order read.</summary>
    public List<int> TopOrderMailTypes { get; } = [];

    public HttpClient? OpenHttp => isOver ? null : http;

    public MailDBManager? OpenDatabase => isOver ? null : database;

    /// <summary>Closed, and so harmless, once the run is over.</summary>
    public HttpClient Http => http ?? throw new InvalidOperationException("The mail store has not been started.");

    /// <summary>Closed, and so harmless, once the run is over.</summary>
    public MailDBManager Database => database ?? throw new InvalidOperationException("The mail store has no database yet.");

    /// <summary>Takes over the database. It is opened on the link's thread, so the run may have ended meanwhile.</summary>
    public void Attach(MailDBManager opened)
    {
        MailDBManager? unused = opened;
        lock (endLock)
        {
            if (!isOver)
                (unused, database) = (database, opened);
        }

        unused?.CloseConnection();
    }

    /// <summary>Runs the callback on the main thread, unless the run is over by then.</summary>
    public void Post(SendOrPostCallback callback, object? state) => ORVKStageMailSDK.PostCallBackToMainSyc(_ =>
    {
        if (!isOver)
            callback(state);
    }, null);

    public void End()
    {
        lock (endLock)
        {
            if (isOver)
                return;
            isOver = true;
        }

        database?.CloseConnection();
        http?.Close();
    }
}
