/*
 * Answers the calls of the native tools interface with values from the engine, the operating
 * system and the Machine helper. Methods without a desktop counterpart return a fixed value or go
 * to Unsupported.LogOnce. The one piece of state is the static network watcher, which
 * addNetworkListener creates and the end of the app disposes and clears.
 */
using Engine.Application;
using Engine.Input;
using Engine.Native;

namespace Desktop.Native;

/// <summary>The desktop implementation of the native tools class. The activity parameters are needed only on phones and are ignored.</summary>
internal sealed class DeviceTools
{
    public const string ClassName = "com.open.sdk.tools.AndroidPluginTools";

    /// <summary>
    /// The watcher is static and would outlive the app's run, so it is dropped when the app ends.
    /// </summary>
    static DeviceTools() => App.Ended += static () =>
    {
        Network?.Dispose();
        Network = null;
    };

    internal static NetworkWatcher? Network { get; private set; }

    /// <summary>
    /// The empty function makes the button close the dialog without sending a message.
    /// </summary>
    public void showMessageBox(NativeObject? activity, string title, string message) => MessageBox.Show(title, message, ("OK", ""));

    /// <summary>
    /// The persistent folder is created first if it doesn't exist, because the drive is looked up
    /// through it.
    /// </summary>
    public long getFreeDiskSpace() => Machine.FreeBytes(Folders.Persistent);

    /// <summary>The process's working set in bytes.</summary>
    public long getMemorySize(NativeObject? activity) => Environment.WorkingSet;

    public long getMemoryAvailable(NativeObject? activity) => Machine.FreeMemory;

    public bool copyToClipboard(NativeObject? activity, string text)
    {
        Clipboard.Text = text;
        return true;
    }

    public string pasteFromClipboard(NativeObject? activity) => Clipboard.Text;

    /// <summary>
    /// A positive inset on either end of the long axis counts as a notch.
    /// </summary>
    public bool hasNotchInScreen(NativeObject? activity) => getOffsetSafeArea(activity) > 0;

    /// <summary>The larger of the two safe-area insets along the screen's long axis, in pixels.</summary>
    public int getOffsetSafeArea(NativeObject? activity)
    {
        var area = Screen.SafeArea;
        // On a screen 2400 wide and 1080 high, a safe area with X 80 and width 2250 leaves 80 on
        // the left and 70 on the right, so the result is 80. A square screen uses the vertical
        // insets, and fractions are cut off.
        return (int)(Screen.Width > Screen.Height
            ? Math.Max(area.X, Screen.Width - area.X - area.Width)
            : Math.Max(area.Y, Screen.Height - area.Y - area.Height));
    }

    public void shareBySystem(NativeObject? activity, string content, byte[]? image, int length) => Unsupported.LogOnce();

    public void restartApp(NativeObject? activity) => App.Restart();

    public void copyAssetsFile(NativeObject? activity, string source, string target) => PackageFiles.Copy(source, target);

    public bool checkAssetsFileExist(NativeObject? activity, string path) => PackageFiles.Exists(path);

    /// <summary>
    /// The number is a KXNetWorkType value for none, mobile or Wi-Fi, and getNetworkState returns
    /// the same.
    /// </summary>
    public int getNetState(NativeObject? activity) => Machine.NetworkType;

    public int getNetworkState(NativeObject? activity) => Machine.NetworkType;

    /// <summary>The battery level, such as "87%"; empty if there is no battery.</summary>
    public string getBatteryLevel() => Device.Battery is >= 0 and var level ? $"{Math.Round(level * 100)}%" : "";

    public string getCpuInfo() => Device.ProcessorKind;

    /// <summary>
    /// Milliseconds since the system started, so changes to the wall clock don't affect it.
    /// </summary>
    public long getElapsedRealtime() => Environment.TickCount64;

    public bool appIsInstall(NativeObject? activity, string packageName) => false;

    public string getAppSignatureValue(NativeObject? activity, string type) => "";

    public void addNetworkListener(NativeObject? activity, NativeProxy listener)
    {
        // The previous watcher is disposed before the new one takes its place, as the property
        // holds only one and the old reference is lost.
        Network?.Dispose();
        Network = new NetworkWatcher(listener);
    }

    public void RemoveNetworkListener(NativeProxy listener) => Network?.Dispose();
}
