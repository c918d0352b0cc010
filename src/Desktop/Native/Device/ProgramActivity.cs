using Engine.Application;
using Engine.Native;

namespace Desktop.Native;

/// <summary>Stands in for the Android activity, and also for its content resolver, package manager, package info and system settings.</summary>
internal sealed class ProgramActivity
{
    public const string ClassName = "com.quon.desktop.ProgramActivity";
    public const string SettingsClassName = "android.provider.Settings$Secure";

    public readonly int versionCode = Package.VersionCode;

    public NativeObject? getContentResolver() => NativeSide.Activity;

    public NativeObject? getPackageManager() => NativeSide.Activity;

    public string getPackageName() => App.Identifier;

    public NativeObject? getPackageInfo(string name, int flags) => NativeSide.Activity;

    public string? getString(NativeObject? resolver, string name) => name == "android_id" ? Device.Id : null;
}
