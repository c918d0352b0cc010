using Engine.Application;
using Plugins.ORVKStageMailSDK;
using static Plugins.ORVKStageMailSDK.CustomEventType;
using static SerializableConfig;

namespace Outpost;

/// <summary>Tells the player what became of their last command. The test screens show only raw results, if any.</summary>
public sealed class MailStatus : StageBehaviour, IEventHandler
{
    private const string Failed = "That didn't work: the mail service is out of reach or has refused.";
    private const float TimeoutSeconds = 5;

    private Label label = null!;
    private float deadline = float.MaxValue;
    private bool isWaiting;
    private string? updateText;

    public string Text => label.Text;

    /// <summary>Appended to the result of a delete by id.</summary>
    public string DeleteRemark { get; set; } = "";

    public static MailStatus AddTo(Stack heading)
    {
        Box box = heading.Fill<Box>("Status").Growing(2.6f);
        box.Color = Look.Well with { A = 1 };
        box.Round = Look.LowRound;
        var status = box.SceneObject.Add<MailStatus>();
        status.label = box.Text("", Look.SmallSize);
        status.label.Rectangle.SizeDifference = new(-2 * Look.Gap, 0);
        foreach (string type in (string[])[OnNotifyErrorLog, OnQueryMailListResult, OnQueryMailListLockResult,
            OnNotifyGameMailListBeforeTimeMarks, OnNotifyLockedMailList, OnNotifyUnRewardMailCount, OnNotifyGameSendMail, OnNotifyGameMarkAsRead,
            OnLockMailResult, OnNotifyGameDeleteMail, OnNotifyGameDeleteIdsMail, OnGetMailContent, OnNotifyGameMailDetailInfo, OnNotifyMailUpdate,
            OnNotifyGameMailStatisticsMessage])
        {
            CustomEventManager.GetInstance().AddEventListener(type, status);
        }

        return status;
    }

    /// <summary>Shows a text and ends the wait.</summary>
    public void Show(string text, Color? color = null)
    {
        label.Text = text;
        label.Color = color ?? Look.Text;
        isWaiting = false;
        deadline = float.MaxValue;
    }

    /// <summary>Shows a problem until the next result proves it over.</summary>
    public void Warn(string text)
    {
        Show(text, Look.Red);
        isWaiting = true;
    }

    /// <summary>Waits for the next result. Those that nobody waits for, such as the self-test's, are not shown.</summary>
    /// <param name="updateText">For a command that is answered by a mail update: the text to show then.</param>
    public void Await(string? updateText = null)
    {
        Show("Waiting for the mail service…", Look.QuietText);
        this.updateText = updateText;
        isWaiting = true;
        deadline = Time.Real + TimeoutSeconds;
    }

    /// <summary>A failed command has no callback, only a line in the SDK's error log. That log also gets mere traces, so the wait goes on.</summary>
    public void WatchForFailure(string? line)
    {
        if (isWaiting && line != null && line.Contains("-err:", StringComparison.Ordinal))
            Warn(Failed);
    }

    public void OnEvent(string type, object? data)
    {
        WatchForFailure(data as string);
        if ((isWaiting || type == OnGetMailContent) && Describe(type, data) is { } text)
            Show(text, text == Failed ? Look.Red : null);
    }

    // The SDK's own timeout is a minute, and a failed login or poll command isn't even logged.
    protected override void OnFrame()
    {
        if (Time.Real > deadline)
            Warn("No answer so far: the mail service may be out of reach.");
    }

    protected override void OnDestroyed() => CustomEventManager.GetInstance().RemoveEventListener(this);

    private static string Mails(int? count) => count switch { null or 0 => "no mails", 1 => "1 mail", _ => $"{count} mails" };

    private static string Checked(string? retCode, string text) => retCode == ORVKSDKConstant.RETURN_CODE_SUCCESS ? text : Failed;

    private string? Describe(string type, object? data) => data switch
    {
        ORVKQueryMailListInfo page => Checked(page.retCode, $"Loaded {Mails(page.mailList?.Count)}."),
        ORVKQueryMailListLockInfo page => Checked(page.retCode, $"Locked mails loaded: {page.mailList?.Count ?? 0}. New ones are at the end of the list."),
        ORVKMailListInfo page => $"Loaded {Mails(page.mailList?.Values.Sum(mails => mails.Count))}. Each query goes on where the last one ended.",
        ORVKMailLockList page => $"Further locked mails: {page.mailList?.Length ?? 0}. See the page \"lockPage\".",
        ORVKMailUnRewardCountResult rewards => $"Mails with an unclaimed reward: {rewards.count}.",
        ORVKMailSendResult { toRoleIds: [_, ..] receivers } => $"Sent to {string.Join(", ", receivers)}.",
        ORVKMailSendResult => "Sent, but to nobody: the form named no receiver.",
        OperationResponse reply when type == OnLockMailResult =>
            Checked(reply.retCode, $"{(reply.isLock ? "Locked" : "Unlocked")} {Mails(reply.data?.succList?.Count)}."),
        OperationResponse reply => Checked(reply.retCode, $"Marked {Mails(reply.data?.succList?.Count)} as read."),
        DeleteMailIdsResponse reply => Checked(reply.retCode, $"Deleted {Mails(reply.data?.delSuccList?.Count)}{DeleteRemark}."),
        DeleteMailResponse reply => Checked(reply.retCode, $"Deleted {Mails(reply.data?.delSuccList?.Count)}. Locked ones and unclaimed rewards are kept."),
        MailResultCmdDeleteMailReceiveData reply => Checked(reply.retCode, $"Deleted {Mails(reply.data?.delSuccList?.Count)}. Locked ones are kept."),
        null when type == OnNotifyGameDeleteMail => "Deleted no mails. Locked ones are kept.",
        MailResultContent reply => Checked(reply.retCode, "The content has arrived: click the mail again to read it."),
        ORVKMailData mail => mail is { content: null or "", contentId: not "" } ? Failed : "The content has arrived.",
        ORVKStatisticsMessage => "The poll's results have arrived.",
        ORVKMailUpdateResult => updateText,
        _ => null,
    };
}
