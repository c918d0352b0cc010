using Engine.Application;
using Open.Tools.Manager;
using Open.Tools.Platform;
using Open.Tools.Utils;

namespace Open.Tools;

/// <summary>Device utilities backed by the native tools class. Native errors are thrown to the caller.</summary>
public static class StageTools
{
    public const string Version = "1.0.1";

    static StageTools() => App.Ended += static () => Platform = null;

    internal static BasePlatform? Platform { get; private set; }

    public static void ShowDialog(string title, string message) => GetPlatform().ShowDialog(title, message);

    /// <summary>Free disk space in bytes.</summary>
    public static long FreeDiskSize() => GetPlatform().FreeDiskSize();

    public static long MemoryUsage() => GetPlatform().MemoryUsage();

    public static long MemoryAvailable() => GetPlatform().MemoryAvailable();

    public static void CopyToClipboard(string text) => GetPlatform().CopyToClipboard(text);

    public static string? PasteFromClipboard() => GetPlatform().PasteFromClipboard();

    public static bool IsNotchScreen() => GetPlatform().IsNotchScreen();

    /// <summary>The safe-area inset caused by the notch, in pixels.</summary>
    public static int GetOffsetSafeArea() => GetPlatform().GetOffsetSafeArea();

    public static void TryHideStatusBar(bool hidden) => GetPlatform().TryHideStatusBar(hidden);

    /// <summary>Hides or shows the status bar where supported. Returns whether the screen has a notch.</summary>
    public static bool StatusBarHidden(bool hidden)
    {
        TryHideStatusBar(hidden);
        return IsNotchScreen();
    }

    public static void SystemShare(string? text, string? url, byte[]? image) => GetPlatform().SystemShare(text, url, image);

    /// <summary>Restarts the application.</summary>
    public static void Restart() => GetPlatform().Restart();

    /// <summary>Copies a packaged file to the destination path. Does nothing if either path is empty.</summary>
    public static void CopyAssetsFile(string? srcFile, string? destFile) => GetPlatform().CopyAssetsFile(srcFile, destFile);

    public static int GetNetState() => GetPlatform().GetNetState();

    public static KXNetWorkType GetNetworkState() => GetPlatform().GetNetworkState();

    /// <summary>The battery level in percent; 100 if there is no battery.</summary>
    public static float GetBatteryLevel() => GetPlatform().GetBatteryLevel();

    public static string? GetCPUInfo() => GetPlatform().GetCPUInfo();

    public static long GetElapsedRealtime() => GetPlatform().GetElapsedRealtime();

    public static bool AssetFileExist(string srcPath) => GetPlatform().AssetFileExist(srcPath);

    /// <summary>Whether the app with this package name is installed.</summary>
    public static bool CheckAndroidAppExist(string packageName) => GetPlatform().CheckAppExist(packageName);

    public static string? GetAndroidAppSignValue(string type) => GetPlatform().GetAppSignValue(type);

    /// <summary>
    /// Adds a callback that is invoked on the main thread after each network change, with the connected state and the network type. A callback
    /// that is added twice is invoked twice.
    /// </summary>
    public static void AddNetworkListener(Action<bool, KXNetWorkType> callback)
    {
        MainThreadDispatcher.Init();
        GetPlatform().AddNetworkListener(callback);
    }

    public static void RemoveNetworkListener(Action<bool, KXNetWorkType> callback) => GetPlatform().RemoveNetworkListener(callback);

    public static string GetPhoneIdentifier(bool readImei = false) => Device.Id;

    public static int GetIOSDeviceGeneration() => 0;

    public static string FormatMoney(decimal money, int decimalBit, string currencySymbol) => CurrencyUtils.FormatMoney(money, decimalBit, currencySymbol);

    public static string? GetCurrencySymbolForFormatPrice(string? formatPrice) => CurrencyUtils.GetCurrencySymbolForFormatPrice(formatPrice);

    private static AndroidPlatform GetPlatform()
    {
        Platform ??= new AndroidPlatform();
        return (AndroidPlatform)Platform;
    }
}
