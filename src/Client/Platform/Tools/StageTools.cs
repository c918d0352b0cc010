using Engine.Application;
using Open.Tools.Manager;
using Open.Tools.Platform;
using Open.Tools.Utils;

namespace Open.Tools;

/// <summary>The native tools. An error of the native side reaches the caller.</summary>
public static class StageTools
{
    public const string Version = "1.0.1";

    static StageTools() => App.Ended += static () => Platform = null;

    internal static BasePlatform? Platform { get; private set; }

    public static void ShowDialog(string title, string message) => GetPlatform().ShowDialog(title, message);

    /// <summary>In bytes.</summary>
    public static long FreeDiskSize() => GetPlatform().FreeDiskSize();

    public static long MemoryUsage() => GetPlatform().MemoryUsage();

    public static long MemoryAvailable() => GetPlatform().MemoryAvailable();

    public static void CopyToClipboard(string text) => GetPlatform().CopyToClipboard(text);

    public static string? PasteFromClipboard() => GetPlatform().PasteFromClipboard();

    public static bool IsNotchScreen() => GetPlatform().IsNotchScreen();

    /// <summary>What the notch takes from the screen, in pixels.</summary>
    public static int GetOffsetSafeArea() => GetPlatform().GetOffsetSafeArea();

    public static void TryHideStatusBar(bool hidden) => GetPlatform().TryHideStatusBar(hidden);

    /// <summary>Hides or shows the status bar; tells whether the screen has a notch.</summary>
    public static bool StatusBarHidden(bool hidden)
    {
        TryHideStatusBar(hidden);
        return IsNotchScreen();
    }

    public static void SystemShare(string? text, string? url, byte[]? image) => GetPlatform().SystemShare(text, url, image);

    /// <summary>Begins the program anew.</summary>
    public static void Restart() => GetPlatform().Restart();

    /// <summary>Copies a file out of the package.</summary>
    public static void CopyAssetsFile(string? srcFile, string? destFile) => GetPlatform().CopyAssetsFile(srcFile, destFile);

    public static int GetNetState() => GetPlatform().GetNetState();

    public static KXNetWorkType GetNetworkState() => GetPlatform().GetNetworkState();

    /// <summary>In percent; 100 without a battery.</summary>
    public static float GetBatteryLevel() => GetPlatform().GetBatteryLevel();

    public static string? GetCPUInfo() => GetPlatform().GetCPUInfo();

    public static long GetElapsedRealtime() => GetPlatform().GetElapsedRealtime();

    public static bool AssetFileExist(string srcPath) => GetPlatform().AssetFileExist(srcPath);

    /// <summary>Whether another program is installed.</summary>
    public static bool CheckAndroidAppExist(string packageName) => GetPlatform().CheckAppExist(packageName);

    public static string? GetAndroidAppSignValue(string type) => GetPlatform().GetAppSignValue(type);

    /// <summary>The callback hears of each change on the main thread: whether there is a connection, and of which kind. Added twice, it hears twice.</summary>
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
