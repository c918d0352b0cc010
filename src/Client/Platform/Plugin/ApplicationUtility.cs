using Engine.Application;
using Engine.Native;

/// <summary>Restarts the application on Android and quits it on other platforms.</summary>
public static class ApplicationUtility
{
    // The intent flags NEW_TASK | CLEAR_TASK: start in a new task and discard the old one.
    private const int NewTaskFlags = 0x10008000;

    public static void RestartOrKillApp()
    {
        if (OperatingSystem.IsAndroid())
            RestartAndroid();
        else
            App.Quit();
    }

    /// <summary>Relaunches the app and kills this process. Does nothing on platforms other than Android.</summary>
    public static void RestartAndroid()
    {
        if (OperatingSystem.IsAndroid())
            Relaunch(NativeSide.Activity!);
    }

    public static void KillIOS()
    {
        if (OperatingSystem.IsIOS())
            Environment.Exit(0);
    }

    internal static void Relaunch(NativeObject activity)
    {
        using NativeObject process = NativeSide.Class("android.os.Process");
        using NativeObject packages = activity.Call<NativeObject>("getPackageManager");
        using NativeObject intent = packages.Call<NativeObject>("getLaunchIntentForPackage", App.Identifier);
        activity.Call("startActivity", intent.Call<NativeObject>("setFlags", NewTaskFlags));
        activity.Call("finish");
        process.Call("killProcess", process.Call<int>("myPid"));
    }
}
