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
    // Held while a message is passed on, so that none reaches the next role's mailbox.
    private readonly Lock stopLock = new();
    private volatile bool isConfigured;
    private volatile bool isStopped;

    static MailStoreHost() => MailShutdown.Register();

    private MailStoreHost()
    {
    }

    /// <summary>Whether the next <c>initMailSDK</c> starts the store too. Off by default.</summary>
    public static bool Wanted { get; set; }

    /// <summary>Null while the store is not started.</summary>
    public static MailStoreHost? Running { get; private set; }

    /// <summary>Starts the store if it is wanted. That starts the link once more, which replaces the live client's receiver.</summary>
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
        lock (host.stopLock)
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
        isConfigured = true;
    }

    // Not under the lock: this takes the notification queue's lock, which an observer holds when it destroys the SDK.
    public void OnLogin()
    {
        if (isConfigured && !isStopped)
            controller.OnLoginSuccess();
    }

    public void OnMailMessage(string message)
    {
        lock (stopLock)
        {
            if (isConfigured && !isStopped)
                messages.OnRawMessage(message);
        }
    }
}
