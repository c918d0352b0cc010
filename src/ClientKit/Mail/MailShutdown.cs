using Engine.Application;
using Package.Runtime.MiniRunTime;

namespace Plugins.ORVKStageMailSDK;

/// <summary>
/// Resets the mail SDK's static state at <see cref="App.Ended"/>. It is one handler because the order matters:
/// the clients still log and read the configuration and the time while they stop.
/// </summary>
internal static class MailShutdown
{
    private static int registered;

    /// <summary>Called by the static constructor of each class that is reset here.</summary>
    public static void Register()
    {
        if (Interlocked.Exchange(ref registered, 1) == 0)
            App.Ended += Run;
    }

    private static void Run()
    {
        ORVKStageMailSDK.Reset();
        MailControllerMini.Reset();
        MailStoreHost.Reset();
        MailController.Reset();
        ORVKMailSDKLog.Reset();
        ConfigManager.Reset();
        TimeHelper.SetClientNowUTC(0);
    }
}
