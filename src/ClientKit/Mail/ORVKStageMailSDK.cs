using Package.Runtime.MiniRunTime;
using Plugins.ORVKCommonDataSDK;
using Plugins.ORVKPictureSDK;
using Plugins.ORVKStageCommonSDK;

namespace Plugins.ORVKStageMailSDK;

/// <summary>
/// The game's entry to the mail SDK. Create and call it on the main thread: <c>initMailSDK</c> once per player, <see cref="notifyQueue"/> every frame,
/// <see cref="destroyMailSDK"/> before the next player. Every result reaches the observer from <see cref="notifyQueue"/>.
/// </summary>
public sealed partial class ORVKStageMailSDK
{
    /// <summary>The pseudo mail type under which the player's sent mails are listed.</summary>
    public const int mSendBoxMailType = int.MinValue;

    /// <summary>The pseudo mail type under which locked mails are listed.</summary>
    public const int mLockedMailType = int.MaxValue;

    private static readonly Lock instanceLock = new();
    private static ORVKStageMailSDK? instance;
    private static volatile SynchronizationContext? sync;

    private readonly ORVKMailNotificationQueue queue = new();
    private volatile ORVKMailNotificationObserverWrapper? observer;
    private bool isInited;

    static ORVKStageMailSDK() => MailShutdown.Register();

    private ORVKStageMailSDK()
    {
        sync = SynchronizationContext.Current;
        MailController.getInstance();
    }

    /// <summary>The first use must be on the main thread: results are posted back to the thread that creates the instance.</summary>
    public static ORVKStageMailSDK Instance
    {
        get
        {
            lock (instanceLock)
                return instance ??= new ORVKStageMailSDK();
        }
    }

    public static string GetVersion() => ORVKSDKConstant.VERSION;

    public static string GetShaCode() => ORVKSDKConstant.SHA_CODE;

    /// <summary>
    /// Starts the SDK for a player; ignored until <see cref="destroyMailSDK"/> has ended the previous one. Commands are accepted once the observer
    /// gets <c>notifyFinishMailSDKInit</c>. A null <paramref name="gameConfig"/> keeps the previous settings.
    /// </summary>
    public void initMailSDK(string appId, string deviceId, int serverId, int serverType, long roleId, string allianceId, int allianceRank, int cityLevel,
        int lordLevel, ORVKLanguage userLanguage, string? userExtra, ORVKMailGameConfig? gameConfig, ORVKMailNotificationObserver? gameApi, int domainType) =>
        Init(new(appId, deviceId, serverId, serverType, roleId, allianceId, allianceRank, cityLevel, lordLevel, userLanguage, userExtra, domainType),
            gameConfig, gameApi);

    /// <summary>Starts the SDK like the other overload, for an observer that takes results as JSON text.</summary>
    public void initMailSDK(string appId, string deviceId, int serverId, int serverType, long roleId, string allianceId, int allianceRank, int cityLevel,
        int lordLevel, ORVKLanguage userLanguage, string? userExtra, ORVKMailGameConfig? gameConfig, ORVKMailNotificationJsonObserver? gameApi,
        int domainType) =>
        Init(new(appId, deviceId, serverId, serverType, roleId, allianceId, allianceRank, cityLevel, lordLevel, userLanguage, userExtra, domainType),
            gameConfig, gameApi);

    /// <summary>
    /// Ends the SDK and the common-data SDK, and flushes the log. Queued results and those of running requests are dropped; it doesn't wait for them.
    /// May be called from an observer method.
    /// </summary>
    public void destroyMailSDK()
    {
        ORVKMailSDKLog.Log("call destroyMailSDK()!");
        HandleDestroy();
    }

    /// <summary>True between <c>initMailSDK</c> and <see cref="destroyMailSDK"/>, even before start-up has finished. Logs a line at each call.</summary>
    public bool IsInited()
    {
        ORVKMailSDKLog.Log("----------------------------------------------IsInited" + isInited);
        return isInited;
    }

    /// <summary>Call once per frame: advances the mail clock and delivers up to five results. An observer's exception reaches the caller.</summary>
    public void notifyQueue()
    {
        if (!isInited)
            return;
        MailController.getInstance().UpdateLogic();
        queue.Notify();
    }

    /// <summary>Drops the results that are waiting for delivery.</summary>
    public void clearQueue()
    {
        if (isInited)
            queue.Clear();
    }

    /// <summary>Switches the console log on or off. Works in any state.</summary>
    public void HandleDebugLogShow(bool bShow)
    {
        ORVKMailSDKLog.HandleDebugLogShow(bShow);
        ORVKStageCommonSDKLog.HandleDebugLogShow(bShow);
    }

    /// <summary>
    /// Uploads a file to the asset service, which refuses it before the first <c>notifyFinishMailSDKInit</c>.
    /// The callback runs exactly once on the main thread, not through the queue.
    /// </summary>
    public void UploadFileBytesForGame(byte[]? fileData, string fileName, string purposeType, Action<OvFileResult<OvUploadFileModel>>? callBack) =>
        MailController.getInstance().UploadFileBytesForGame(fileData, fileName, purposeType, callBack);

    /// <summary>Starts the timed self-test for the current player. It stays idle unless the local store runs.</summary>
    public void HandleAutoTest()
    {
        if (Store is { } store)
            AutoTest.Exec(store.appId, store.roleId, store.serverId);
    }

    /// <summary>Stops the self-test. Call it before <see cref="destroyMailSDK"/>: afterwards it does nothing.</summary>
    public void HandleStopAutoTest()
    {
        if (isInited)
            AutoTest.Stop();
    }

    /// <summary>Has no effect; kept for existing game code.</summary>
    public void enableMailSDK()
    {
    }

    /// <summary>Has no effect; kept for existing game code.</summary>
    public void disableMailSDK()
    {
    }

    /// <summary>Runs a callback later on the thread that created the facade; drops it if that thread had no synchronization context.</summary>
    internal static void PostCallBackToMainSyc(SendOrPostCallback d, object? state) => sync?.Post(d, state);

    internal static void Reset()
    {
        instance?.HandleDestroy();
        lock (instanceLock)
        {
            instance = null;
            sync = null;
        }
    }

    /// <summary>Null before <c>initMailSDK</c> and after <see cref="destroyMailSDK"/>.</summary>
    internal ORVKMailNotificationObserverWrapper? getObserver() => observer;

    internal void enqueue(IMailNotification? n, ORVKMailNotificationObserverWrapper? source = null)
    {
        // The destroy path closes the wrapper before it empties the queue, so checking under the lock leaves no gap.
        lock (queue)
        {
            if (source?.IsClosed != true)
                queue.Enqueue(n);
        }
    }

    private void Init(MailInitParameters player, ORVKMailGameConfig? gameConfig, object? gameApi)
    {
        if (isInited)
            return;
        try
        {
            Start(player, gameConfig, gameApi);
        }
        catch
        {
            End();
            throw;
        }
    }

    private void Start(MailInitParameters player, ORVKMailGameConfig? gameConfig, object? gameApi)
    {
        player.WriteDebugFile(gameConfig);
        observer = new ORVKMailNotificationObserverWrapper(gameApi);
        ConfigManager.setGameConfig(gameConfig);
        MailControllerMini.getInstance().InitController(player.AppId, player.DeviceId, player.RoleId, player.ServerId, player.ServerType, player.AllianceId,
            player.AllianceRank, player.CityLevel, player.LordLevel, StringEnum.GetValue(player.Language), player.UserExtra, player.DomainType);
        ORVKMailSDKLog.handleStart();
        isInited = true;
        MailStoreHost.Start(player);
    }

    private void HandleDestroy()
    {
        if (isInited)
            End();
    }

    private void End()
    {
        isInited = false;
        MailStoreHost.Stop();
        ORVKMailSDKLog.Log("----------------------------------------------HandleDestroy" + isInited);
        MailControllerMini.getInstance().resetTimeMarks();
        MailControllerMini.getInstance().HandleDestory();
        ORVKMailSDKLog.handleEnd();
        observer?.Close();
        queue.Clear();
        observer = null;
        // Last, because the game's managers may start the SDK for the next player.
        CommonDataSDK.Destroy();
    }
}
