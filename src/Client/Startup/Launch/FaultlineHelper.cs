/*
 * Configures and starts the crash reporter with an app id and a server address from the settings;
 * Launcher calls OnInitCrash in OnStarted, before it starts the game states.
 */
using Engine.Application;
using Engine.Native;

/// <summary>Sets up the crash reporter.</summary>
public static class FaultlineHelper
{
    private const int ErrorsAndAbove = 1;

    public static string FaultlineAppIDForAndroid => Settings.Text("Crash.AppId", "0000000000");

    public static string FaultlineAppIDForiOS => Settings.Text("Crash.IosAppId", "0000000000");

    public static string FaultlineUploadUrlAndroid => Settings.Text("Crash.Server");

    public static string FaultlineUploadUrliOS => Settings.Text("Crash.IosServer");

    public static void OnInitCrash()
    {
        // Level, debug mode and server are set before Start, so that they are in place when the
        // reporter begins.
        CrashReporter.SetLevel(ErrorsAndAbove);
        CrashReporter.SetDebug(false);
        CrashReporter.SetServer(FaultlineUploadUrlAndroid);
        CrashReporter.Start(FaultlineAppIDForAndroid);
        CrashReporter.Monitor();
        CrashReporter.SetDeviceId(DeviceUtils.GetDeviceInfo());
    }
}
