/*
 * Implements the device operations by calling methods by name on one native object, created on
 * first use and dropped when the application ends. Most calls also pass the current activity.
 * Network events take the opposite way: the native side calls AndroidNetworkListener, which
 * invokes the callbacks kept in NetworkListenerManager. StageTools initialises
 * MainThreadDispatcher before it adds a callback, and without that step queued events would not be
 * delivered.
 */
using Engine.Application;
using Engine.Native;
using Open.Tools.Manager;

namespace Open.Tools.Platform;

/// <summary>Maps each operation to a call of the native tools class.</summary>
public class AndroidPlatform : BasePlatform
{
    private static NativeObject? androidObject;

    static AndroidPlatform() => App.Ended += static () => androidObject = null;

    private static NativeObject AndroidObject => androidObject ??= NativeSide.Create("com.open.sdk.tools.AndroidPluginTools");

    /// <summary>
    /// Read anew for each call and not cached like the tools object, so a call gets the activity
    /// that is current at that moment.
    /// </summary>
    private static NativeObject? currentActivity => NativeSide.Activity;

    public override void ShowDialog(string title, string message) => AndroidObject.Call("showMessageBox", currentActivity, title, message);

    public override long FreeDiskSize() => AndroidObject.Call<long>("getFreeDiskSpace");

    public override long MemoryUsage() => AndroidObject.Call<long>("getMemorySize", currentActivity);

    public override long MemoryAvailable() => AndroidObject.Call<long>("getMemoryAvailable", currentActivity);

    public override void CopyToClipboard(string text) => AndroidObject.Call<bool>("copyToClipboard", currentActivity, text);

    public override string? PasteFromClipboard() => AndroidObject.Call<string?>("pasteFromClipboard", currentActivity);

    public override bool IsNotchScreen() => AndroidObject.Call<bool>("hasNotchInScreen", currentActivity);

    public override int GetOffsetSafeArea() => AndroidObject.Call<int>("getOffsetSafeArea", currentActivity);

    /// <summary>Does nothing: on Android, the engine's window settings control the status bar.</summary>
    public override void TryHideStatusBar(bool hidden) { }

    public override void SystemShare(string? text, string? url, byte[]? image)
    {
        // Null becomes an empty string, so the native side finds both members in the JSON.
        string content = Json.Write(new Dictionary<string, string> { ["text"] = text ?? "", ["url"] = url ?? "" }, JsonStyle.Members);
        // The image length is passed separately and is 0 when there is no image.
        AndroidObject.Call("shareBySystem", currentActivity, content, image, image?.Length ?? 0);
    }

    public override void Restart() => AndroidObject.Call("restartApp", currentActivity);

    public override void CopyAssetsFile(string? srcFile, string? destFile)
    {
        // Both paths are required; if either is null or empty, the native side isn't called and
        // the caller gets no signal.
        if (!string.IsNullOrEmpty(srcFile) && !string.IsNullOrEmpty(destFile))
            AndroidObject.Call("copyAssetsFile", currentActivity, srcFile, destFile);
    }

    public override int GetNetState() => AndroidObject.Call<int>("getNetState", currentActivity);

    public override float GetBatteryLevel()
    {
        string? level = AndroidObject.Call<string?>("getBatteryLevel");
        // The native text ends with one extra character, which is cut off before parsing: "85%"
        // gives 85. Null or empty text counts as a full battery.
        return string.IsNullOrEmpty(level) ? 100 : float.Parse(level[..^1]);
    }

    public override string? GetCPUInfo()
    {
        string? info = AndroidObject.Call<string?>("getCpuInfo");
        // Removes a single leading space; null and empty text don't match the pattern and are
        // returned unchanged.
        return info is [' ', ..] ? info[1..] : info;
    }

    public override long GetElapsedRealtime() => AndroidObject.Call<long>("getElapsedRealtime");

    /// <summary>
    /// The cast doesn't check the number, so callers can receive values that the enum doesn't name.
    /// </summary>
    public override KXNetWorkType GetNetworkState() => (KXNetWorkType)AndroidObject.Call<int>("getNetworkState", currentActivity);

    /// <summary>Adds a callback. One native listener, registered with the first callback, serves all of them.</summary>
    public override void AddNetworkListener(Action<bool, KXNetWorkType> callback)
    {
        NetworkListenerManager manager = NetworkListenerManager.Instance;
        // Must be read before the callback is added, because afterwards the delegate is no longer
        // null and the native listener would not be registered.
        bool isFirst = manager.NetTypeCallback == null;
        manager.NetTypeCallback += callback;
        if (isFirst)
            AndroidObject.Call("addNetworkListener", currentActivity, AndroidNetworkListener.Instance);
    }

    public override void RemoveNetworkListener(Action<bool, KXNetWorkType> callback)
    {
        NetworkListenerManager manager = NetworkListenerManager.Instance;
        // Removes one registration at a time. If a callback was added twice, the first removal
        // leaves one, the delegate isn't null and the native listener stays.
        manager.NetTypeCallback -= callback;
        if (manager.NetTypeCallback == null)
            AndroidObject.Call("RemoveNetworkListener", AndroidNetworkListener.Instance);
    }

    /// <summary>
    /// This method and the two below aren't part of BasePlatform; StageTools reaches them because
    /// its GetPlatform returns the concrete type.
    /// </summary>
    public bool AssetFileExist(string srcPath) => AndroidObject.Call<bool>("checkAssetsFileExist", currentActivity, srcPath);

    public bool CheckAppExist(string packageName) => AndroidObject.Call<bool>("appIsInstall", currentActivity, packageName);

    public string? GetAppSignValue(string type) => AndroidObject.Call<string?>("getAppSignatureValue", currentActivity, type);
}
