using Engine.Application;
using Engine.Native;

/// <summary>Ends the program, and begins it again where the system can.</summary>
public static class ApplicationUtility
{
    // The new start gets a task of its own, and the old one is emptied.
    private const int FreshTask = 0x10008000;

    public static void RestartOrKillApp()
    {
        if (App.IsEditor)
            return;
        if (OperatingSystem.IsAndroid())
            RestartAndroid();
        else
            App.Quit();
    }

    /// <summary>Starts the own package anew; elsewhere than on Android nothing happens.</summary>
    public static void RestartAndroid()
    {
        if (OperatingSystem.IsAndroid())
            StartAgain(NativeSide.Activity!);
    }

    public static void KillIOS()
    {
        if (OperatingSystem.IsIOS())
            Environment.Exit(0);
    }

    internal static void StartAgain(NativeObject activity)
    {
        using NativeObject process = NativeSide.Class("android.os.Process");
        using NativeObject packages = activity.Call<NativeObject>("getPackageManager");
        using NativeObject intent = packages.Call<NativeObject>("getLaunchIntentForPackage", App.Identifier);
        activity.Call("startActivity", intent.Call<NativeObject>("setFlags", FreshTask));
        activity.Call("finish");
        process.Call("killProcess", process.Call<int>("myPid"));
    }
}
