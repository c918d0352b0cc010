using Plugins.ORVKStageSDK.MailMessage;

namespace Plugins.ORVKStageMailSDK;

/// <summary>
/// Runs the local store beside the live client. One object serves one start: the link's receiver that is registered
/// during that start keeps it, and passes on the configuration, the logins and the pushed mails.
/// </summary>
internal sealed class MailStoreHost
{
    private readonly MailController controller = MailController.getInstance();
    private readonly MessageHandler messages = new();
    // Guards the flags. Also held while a message is passed on, so that none reaches the next role's mailbox.
    private readonly Lock gate = new();
    private bool isConfigured;
    private volatile bool isStopped;
    private bool isLoginWaiting;

    static MailStoreHost() => MailShutdown.Register();

    private MailStoreHost()
    {
    }

    /// <summary>Whether the next <c>initMailSDK</c> starts the store too. Off by default.</summary>
    public static bool Wanted { get; set; }

    /// <summary>Null while the store is not started.</summary>
    public static MailStoreHost? Running { get; private set; }

    /// <summary>Starts the store if it is wanted. This initialises the native SDK again, replacing the live client's receiver.</summary>
    public static void Start(MailInitParameters player)
    {
        if (!Wanted)
            return;
        Running = new MailStoreHost();
        Running.controller.InitController(player.AppId, player.DeviceId, player.RoleId, player.ServerId, player.ServerType, player.AllianceId,
            player.AllianceRank, player.CityLevel, player.LordLevel, StringEnum.GetValue(player.Language), player.UserExtra, player.DomainType);
    }

    /// <summary>Must come before the log ends: that waits for the event-log sender, whose request only the store's destroy aborts.</summary>
    public static void Stop()
    {
        if (Running is not { } host)
            return;
        Running = null;
        lock (host.gate)
            host.isStopped = true;
        host.controller.HandleDestory();
        host.controller.OnReset();
    }

    public static void Reset()
    {
        Stop();
        Wanted = false;
    }

    public void OnConfiguration()
    {
        if (isStopped || ConfigManager.getConfig().IsDisableSDK)
            return;
        controller.InitConfigCallBack();
        lock (gate)
            isConfigured = true;
        SyncAfterLogin();
    }

    /// <summary>The link is started twice, so the login can come on another thread while the database is still being opened. It then waits.</summary>
    public void OnLogin()
    {
        lock (gate)
            isLoginWaiting = true;
        SyncAfterLogin();
    }

    public void OnMailMessage(string message)
    {
        lock (gate)
        {
            if (isConfigured && !isStopped)
                messages.OnRawMessage(message);
        }
    }

    private void SyncAfterLogin()
    {
        lock (gate)
        {
            if (!isConfigured || !isLoginWaiting || isStopped)
                return;
            isLoginWaiting = false;
        }

        // Outside the lock: this takes the notification queue's lock, which an observer holds when it destroys the SDK.
        controller.OnLoginSuccess();
    }
}
