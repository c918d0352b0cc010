using Engine.Application;

namespace Plugins.ORVKStageMailSDK;

/// <summary>The mail client that mirrors a role's mailbox in a local database. The live client shares its identity and its frame timer.</summary>
internal sealed partial class MailController
{
    public const string TAG = "MailController";
    public const string TYPE = "mail";
    public const string RETURN_CODE_SUCCESS = "succ";

    private static readonly Lock instanceLock = new();
    private static MailController? instance;

    public readonly Dictionary<int, long> mTimeMarks = [];
    public long _sendGameMaxCreatTime;

    static MailController() => App.Ended += static () => instance = null;

    private MailController()
    {
    }

    public string appId { get; set; } = "";
    public string deviceId { get; set; } = "";
    public int serverId { get; set; }
    public int serverType { get; set; }
    public long roleId { get; set; }
    public int domainType { get; set; }

    /// <summary>While true, the mail log also posts each error line to the main thread for display.</summary>
    public bool IsUIDebuging { get; set; }

    public static MailController getInstance()
    {
        lock (instanceLock)
            return instance ??= new MailController();
    }

    /// <summary>Restarts paging from the newest mails.</summary>
    public void OnReset()
    {
        lock (mTimeMarks)
            mTimeMarks.Clear();
        _sendGameMaxCreatTime = 0;
    }
}
