using System.Globalization;
using Package.Runtime.MiniRunTime.Base.Helper;
using Plugins.ORVKCommonDataSDK;
using Plugins.ORVKStageMailSDK;
using ConfigManager = Plugins.ORVKStageMailSDK.ConfigManager;
using ORVKSDKConstant = Plugins.ORVKStageMailSDK.ORVKSDKConstant;

namespace Package.Runtime.MiniRunTime;

/// <summary>
/// The live mail client: it holds the player's identity, starts up over the web-session link and turns pushes into results.
/// The game reaches it through <see cref="ORVKStageMailSDK"/>; the link calls it from a thread of its own.
/// </summary>
public sealed partial class MailControllerMini
{
    public const string TAG = "MailController";
    public const string TYPE = "mail";
    public const string RETURN_CODE_SUCCESS = ORVKSDKConstant.RETURN_CODE_SUCCESS;

    private const int MaxRandomMark = 10_000;

    private static readonly Lock instanceLock = new();
    private static MailControllerMini? instance;

    private readonly CustomThreadMini tasks = new(bResident: false) { ThreadTag = "mMailThread" };
    private volatile MailRun currentRun = new(null);
    private string? randomMark;

    static MailControllerMini() => MailShutdown.Register();

    private MailControllerMini()
    {
    }

    public string? appId { get; set; }
    public string? deviceId { get; set; }
    public long roleId { get; set; }
    public int serverId { get; set; }
    public int serverType { get; set; }
    public string? allianceId { get; set; }
    public int allianceRank { get; set; }
    public int cityLevel { get; set; }
    public int lordLevel { get; set; }
    public string? userLanguage { get; set; }
    public int domainType { get; set; }

    /// <summary>While false, start-up and commands are refused with an error line. The SDK itself never clears it.</summary>
    public bool isEnable { get; set; } = true;

    /// <summary>True from the end of start-up until the destroy: commands are accepted.</summary>
    public bool isInited => currentRun.AcceptsCommands;

    /// <summary>True from the destroy until the next <see cref="InitController"/>.</summary>
    public bool isDestroy => currentRun.IsOver;

    internal MailRun CurrentRun => currentRun;

    private string UserId => roleId.ToString(CultureInfo.InvariantCulture);

    public static MailControllerMini getInstance()
    {
        lock (instanceLock)
            return instance ??= new MailControllerMini();
    }

    public bool GetInited() => isInited;

    public bool CheckDestory() => isDestroy;

    /// <summary>Starts the client for a player, on the main thread. Start-up continues when the link reports its configuration and login.</summary>
    public void InitController(string appId, string deviceId, long roleId, int serverId, int serverType, string allianceId, int allianceRank, int cityLevel,
        int lordLevel, string userLanguage, string? userExtra, int domainType)
    {
        if (!CheckEnabled())
            return;
        if (isInited)
        {
            ORVKMailSDKLog.LogError(TAG + ":InitController is Inited!");
            return;
        }

        currentRun.End();
        currentRun = new MailRun(ORVKStageMailSDK.Instance.getObserver());
        ORVKMailSDKLog.Log($"InitMailSDK: appId:{appId}--deviceId:{deviceId}--roleId:{roleId}--"
            + $"serverId:{serverId}--serverType:{serverType}--allianceId{allianceId}--"
            + $"allianceRank:{allianceRank}--cityLevel:{cityLevel}--lordLevel:{lordLevel}--userLanguage:{userLanguage}--userExtra:{userExtra}");
        this.appId = appId;
        this.deviceId = deviceId;
        this.roleId = roleId;
        this.serverId = serverId;
        this.serverType = serverType;
        this.allianceId = allianceId;
        this.allianceRank = allianceRank;
        this.cityLevel = cityLevel;
        this.lordLevel = lordLevel;
        this.userLanguage = userLanguage;
        this.domainType = domainType;
        CopyIdentityTo(MailController.getInstance());
        randomMark = Random.Shared.Next(1, MaxRandomMark + 1).ToString(CultureInfo.InvariantCulture);
        ResetFrameTimer();
        tasks.HandleStartAsync();
        CommonDataSDK.Init(appId, deviceId, UserId, serverId, serverType, domainType);
        ConfigManager.InitConfig(appId, deviceId, UserId, serverId, serverType);
    }

    /// <summary>The remote settings have arrived and don't disable the SDK.</summary>
    public void InitConfigCallBack()
    {
        if (isDestroy)
            return;
        Guarded(nameof(InitConfigCallBack), () =>
        {
            if (ConfigManager.getConfig().ClearUpLoadVersion())
                ConfigManager.getPersistence(UserId).putUpLoadVersion(0);
            WebSessionManager.Instance.ConnectWebsocket(SynchronizationContext.Current, appId, UserId, serverId);
        });
    }

    /// <summary>The link has logged in, for the first time or after a reconnect.</summary>
    public void OnLoginSuccess() => OnLoginSuccess(currentRun);

    /// <summary>Sorts new or changed mails in place, newest first, and queues them for the game.</summary>
    public void notifyMailUpdateToGame(List<ORVKMailData>? mailList) => NotifyMailUpdate(currentRun, mailList);

    /// <summary>Queues the unread counts of a push for the game.</summary>
    public void onRedPointCountToGame(SerializableConfig.RedPointCountEvent? redPointEvent) => NotifyRedPointCount(currentRun, redPointEvent);

    public void resetTimeMarks() => Guarded("OnReset", () => ORVKStageMailSDK.Instance.getObserver()?.notifyGameResetTimeMarks());

    /// <summary>Ends the run, on the main thread. A request that is on the network goes on, but nothing waits for its reply.</summary>
    public void HandleDestory()
    {
        if (isDestroy)
            return;
        currentRun.End();
        WebSessionManager.Instance.CloseSession();
        ConfigManager.Destroy();
        tasks.HandleEnd();
        ResetFrameTimer();
    }

    internal static void Reset()
    {
        instance?.HandleDestory();
        lock (instanceLock)
            instance = null;
    }

    internal static void NotifyMailUpdate(MailRun run, List<ORVKMailData>? mailList)
    {
        if (!IsActive(run))
            return;
        Guarded(nameof(notifyMailUpdateToGame), () =>
        {
            if (mailList == null || mailList.Contains(null!))
                throw new ArgumentException("The list is null or holds a null mail.", nameof(mailList));
            mailList.Sort(static (a, b) => b.createTime.CompareTo(a.createTime));
            run.Observer?.notifyMailUpdate(new ORVKMailUpdateResult { mailList = [.. mailList] });
        });
    }

    internal static void NotifyRedPointCount(MailRun run, SerializableConfig.RedPointCountEvent? redPointEvent)
    {
        if (!IsActive(run))
            return;
        Guarded(nameof(onRedPointCountToGame), () =>
        {
            SerializableConfig.RedPointParam counts = redPointEvent?.param ?? throw new ArgumentException("The event has no param.", nameof(redPointEvent));
            var info = new ORVKMailUnreadInfo
            {
                unreadCount = counts.unreadSum,
                mailTypeMap = ByMailType(counts.unreadCount),
                allCountTypeMap = ByMailType(counts.countByType),
            };
            run.Observer?.onRedPointCountMail(info);
        });

        static Dictionary<int, int> ByMailType(Dictionary<string, int>? counts) =>
            counts?.ToDictionary(entry => int.Parse(entry.Key, CultureInfo.InvariantCulture), entry => entry.Value) ?? [];
    }

    internal void OnLoginSuccess(MailRun run)
    {
        if (!IsActive(run))
            return;
        ORVKMailSDKLog.Log(TAG + ":OnLoginSuccess", bDot: true);
        Guarded(nameof(OnLoginSuccess), () => InitMail(run));
    }

    // The link logs in and pushes even when the remote settings disable the SDK.
    private static bool IsActive(MailRun run) => !run.IsOver && !ConfigManager.getConfig().IsDisableSDK;

    private static void Guarded(string label, Action action)
    {
        try
        {
            action();
        }
        catch (Exception e)
        {
            LogFailure(label, e);
        }
    }

    private static void LogFailure(string label, object cause) => ORVKMailSDKLog.LogError($"{TAG}:{label}-err:{cause}");

    private static void ResetFrameTimer()
    {
        MailController store = MailController.getInstance();
        store.mLogic_500Milli = 0;
        store.mLogic_UTCTimeUpdate = 0;
    }

    private static void InitMailCallBack(MailRun run, bool succeeded)
    {
        if (run.IsOver)
            return;
        Guarded(nameof(InitOver), () => InitOver(run));
        Guarded(nameof(InitMailCallBack), () => CustomEventManager.GetInstance().DispachEvent(CustomEventType.OnTifySDKInitFinish, succeeded));
    }

    private static void InitOver(MailRun run)
    {
        if (run.AcceptsCommands)
            return;
        run.FinishStartUp();
        ORVKMailSDKLog.LogDotStart();
        run.Observer?.notifyFinishMailSDKInit();
        ORVKMailSDKLog.Log($"----------------------------------------------InitMail Finished at {TimeHelper.ClientNowSeconds()}", bDot: true);
    }

    private bool CheckEnabled()
    {
        if (!isEnable)
            ORVKMailSDKLog.LogError(TAG + ":MailSDK is disable!");
        return isEnable;
    }

    // The upload, the log and the self-test read the identity from the local store, even when it isn't started.
    private void CopyIdentityTo(MailController store)
    {
        store.appId = appId!;
        store.deviceId = deviceId!;
        store.roleId = roleId;
        store.serverId = serverId;
        store.serverType = serverType;
        store.domainType = domainType;
    }

    private void InitMail(MailRun run)
    {
        if (!CheckEnabled())
            return;
        run.Observer?.notifyStartMailSDKInit();
        ORVKMailSDKLog.Log($"----------------------------------------------InitMail start at {TimeHelper.ClientNowSeconds()}", bDot: true);
        tasks.QueueUserWorkItem(_ => RequestRedPoint(run));
    }

    /// <summary>The reply isn't read: the service answers with a "redPointCount" push. Start-up finishes even if the request fails.</summary>
    private async Task RequestRedPoint(MailRun run)
    {
        if (run.IsOver)
            return;
        bool succeeded = false;
        try
        {
            var window = new SerializableConfig.MailParam { timeBeforeNow = 3_600_000, afterTimestamp = 1_630_000_000_000 };
            if (await Post(run, Sign(ORVKSDKConstant.GET_RED_POINT, new SerializableConfig.MailRequest { param = window })) is not { } reply)
                return;
            succeeded = reply.IsOk;
            if (!succeeded)
                LogFailure(nameof(InitMail), reply.Text);
        }
        catch (Exception e)
        {
            LogFailure(nameof(InitMail), e);
        }

        ORVKStageMailSDK.PostCallBackToMainSyc(_ => InitMailCallBack(run, succeeded), null);
    }
}
