using System.Globalization;
using System.Text.Json.Nodes;
using Plugins.ORVKCommonDataSDK;

namespace Plugins.ORVKStageMailSDK;

/// <summary>
/// The mail client that mirrors a role's mailbox in a local database. The live client shares its identity and its frame timer.
/// Call its operations on the main thread; they work on the pools and hand their results to the game's observer.
/// </summary>
internal sealed partial class MailController
{
    public const string TAG = "MailController";
    public const string TYPE = "mail";
    public const string RETURN_CODE_SUCCESS = "succ";

    private static readonly Lock instanceLock = new();
    private static MailController? instance;

    public readonly CustomThread mMailThread = new(3, bResident: false) { ThreadTag = nameof(mMailThread) };
    public readonly CustomThread mWebThread = new(3, bResident: false) { ThreadTag = nameof(mWebThread) };
    public readonly CustomThread mResidentTaskThread = new(1, bResident: true) { ThreadTag = nameof(mResidentTaskThread) };

    public volatile bool isEnable = true;
    public volatile bool isInited;
    public string? mRandomMark;
    /// <summary>The role of the last login since the start; 0 before the first.</summary>
    public long _lastRoleId;
    /// <summary>The newest creation time of any mail that the game has been given.</summary>
    public long _sendGameMaxCreatTime;
    /// <summary>Per mail type, the creation time below which the next page is read. Lock it for every access.</summary>
    public volatile Dictionary<int, long> mTimeMarks = [];

    private volatile StoreRun run = new(http: null);

    static MailController() => MailShutdown.Register();

    private MailController()
    {
    }

    public string? appId { get; set; } = "";
    public string? deviceId { get; set; } = "";
    public int serverId { get; set; }
    public int serverType { get; set; }
    public long roleId { get; set; }
    public string? allianceId { get; set; }
    public int allianceRank { get; set; }
    public int cityLevel { get; set; }
    public int lordLevel { get; set; }
    public string? userLanguage { get; set; }
    public string? userExtra { get; set; }
    public int domainType { get; set; }

    /// <summary>While true, the mail log also posts each error line to the main thread for display.</summary>
    public bool IsUIDebuging { get; set; }

    public string RoleIdText => roleId.ToString(CultureInfo.InvariantCulture);

    public bool isDestroy => run.IsOver;

    /// <summary>Null unless the store is started.</summary>
    public HttpClient? mHttpClient => run.OpenHttp;

    /// <summary>Null unless the store is started and has its configuration.</summary>
    public MailDBManager? mDBManager => run.OpenDatabase;

    public PendingMails mNewUpdateMailList => run.PendingMails;

    public OrderedDictionary<string, JsonObject> mNewUpdateMailJObjList => run.GlobalNotices;

    public List<int> mTopOrderMailTypes => run.TopOrderMailTypes;

    private static ORVKMailNotificationObserverWrapper Observer =>
        ORVKStageMailSDK.Instance.getObserver() ?? throw new InvalidOperationException("The mail SDK has no observer: call initMailSDK first.");

    public static MailController getInstance()
    {
        lock (instanceLock)
            return instance ??= new MailController();
    }

    /// <summary>Ends the instance together with the app.</summary>
    public static void Reset()
    {
        if (instance?.mHttpClient != null)
            instance.HandleDestory();
        instance = null;
    }

    /// <summary>Starts the store for a role. It goes on with <see cref="InitConfigCallBack"/> and <see cref="OnLoginSuccess"/>.</summary>
    public void InitController(
        string? appId, string? deviceId, long roleId, int serverId, int serverType,
        string? allianceId, int allianceRank, int cityLevel, int lordLevel, string? userLanguage, string? userExtra, int domainType)
    {
        if (!CheckMailSDKEnable(bCheckInit: false))
            return;
        if (isInited)
        {
            StoreLog.Error(TAG + ":InitController is Inited!");
            return;
        }

        StoreLog.Info("start init mail SDK.");
        StoreLog.Info($"InitMailSDK: appId:{appId}--deviceId:{deviceId}--roleId:{roleId}--"
            + $"serverId:{serverId}--serverType:{serverType}--allianceId{allianceId}--"
            + $"allianceRank:{allianceRank}--cityLevel:{cityLevel}--lordLevel:{lordLevel}--userLanguage:{userLanguage}--userExtra:{userExtra}");
        run.End();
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
        _lastRoleId = 0;
        mRandomMark = Random.Shared.Next(1, 10001).ToString(CultureInfo.InvariantCulture);
        ResetFrameTimer();
        run = new StoreRun(new HttpClient());

        mMailThread.handleStart();
        mWebThread.handleStart();
        mResidentTaskThread.handleStart();
        CommonDataSDK.Init(appId, deviceId, RoleIdText, serverId, serverType, domainType);
        InitConfig();
    }

    public void InitConfig()
    {
        StoreLog.Info("start init config.");
        ConfigManager.InitConfig(appId, deviceId, RoleIdText, serverId, serverType);
    }

    /// <summary>Applies the remote configuration and opens the role's database. Runs on the link's thread.</summary>
    public void InitConfigCallBack() => StoreLog.Catch(TAG + ":InitConfigCallBack-err:", () =>
    {
        StoreRun current = run;
        if (current.IsOver)
            return;
        MailConfig config = ConfigManager.getConfig();
        PersistenceImpl persistence = ConfigManager.getPersistence(RoleIdText);
        if (config.clear)
            persistence.putUpLoadVersion(0);
        if (config.getUpLoad(roleId, persistence.getUpLoadVersion()))
            persistence.putUpLoadVersion(config.version);
        ORVKMailSDKLog.UploadLogFile();
        ORVKMailSDKLog.DEBUG = ConfigManager.ISShowConsoleLog();
        ORVKMailSDKLog.WRITE_FILELOG = ConfigManager.IsWriteLogFile();
        current.Attach(new MailDBManager());
    });

    public void MailDBReady() => WebSessionManager.Instance.ConnectWebsocket(SynchronizationContext.Current, appId, RoleIdText, serverId);

    /// <summary>Starts a sync, at the first login and after every reconnect. Runs on the link's thread.</summary>
    public void OnLoginSuccess() => StoreLog.Catch(TAG + ":OnLoginSuccess-err:", () =>
    {
        if (isDestroy)
            return;
        StoreLog.Event(TAG + ":OnLoginSuccess");
        terminationInitMail();
        StoreLog.Info(_lastRoleId == roleId ? "On Reconnected,initMail()" : "On connected,initMail()");
        InitMail(0);
        _lastRoleId = roleId;
    });

    public void setEnable(bool enable) => isEnable = enable;

    public bool GetInited() => isInited;

    public bool CheckDestory() => isDestroy;

    public MailDBManager? GetMailDBManager() => mDBManager;

    /// <summary>Closes the database and aborts the requests in flight; no result arrives afterwards. The time marks stay.</summary>
    public void HandleDestory()
    {
        if (isDestroy)
            return;
        run.End();
        mWaitCallBackList.Clear();
        mExecuteFunctionSet.Clear();
        mDeleteMailOp = null;
        mReadMailOp = null;
        mLockMailOp = null;
        WebSessionManager.Instance.CloseSession();
        ConfigManager.Destroy();
        mMailThread.handleEnd();
        mWebThread.handleEnd();
        mResidentTaskThread.handleEnd();
        // After the workers have ended, so that a scan that was still running cannot overwrite it.
        setNextCheckStatisticsTime(0);
        IsUIDebuging = false;
        ResetFrameTimer();
        isInited = false;
        _lastRoleId = 0;
    }

    /// <summary>Restarts paging from the newest mails.</summary>
    public void OnReset() => StoreLog.Catch(TAG + ":OnReset-err:", () =>
    {
        // Replaced, not cleared: a page that is being read must not leave its marks behind.
        mTimeMarks = [];
        _sendGameMaxCreatTime = 0;
        ORVKStageMailSDK.Instance.getObserver()?.notifyGameResetTimeMarks();
    });

    public void SetSendMaxCreatTime(List<ORVKMailData>? sendMailList) => sendMailList?.ForEach(SetSendMaxCreatTime);

    public void SetSendMaxCreatTime(ORVKMailData? mailData)
    {
        if (mailData != null)
            _sendGameMaxCreatTime = Math.Max(_sendGameMaxCreatTime, mailData.createTime);
    }

    /// <summary>Nonzero when the record counts as sent; without an HTTP client it always does.</summary>
    public int HandleMessageDot(DotLogFormat sParam) => mHttpClient?.HandleMessageDot(sParam, 0) == false ? 0 : 1;
}
