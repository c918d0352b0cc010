using Engine.Native;

namespace Client.Tests.Platform;

/// <summary>The methods of the native tools' class.</summary>
public interface INativeTools
{
    void showMessageBox(NativeObject? activity, string title, string message);
    long getFreeDiskSpace();
    long getMemorySize(NativeObject? activity);
    long getMemoryAvailable(NativeObject? activity);
    bool copyToClipboard(NativeObject? activity, string text);
    string? pasteFromClipboard(NativeObject? activity);
    bool hasNotchInScreen(NativeObject? activity);
    int getOffsetSafeArea(NativeObject? activity);
    void shareBySystem(NativeObject? activity, string content, byte[]? image, int length);
    void restartApp(NativeObject? activity);
    void copyAssetsFile(NativeObject? activity, string source, string target);
    int getNetState(NativeObject? activity);
    int getNetworkState(NativeObject? activity);
    string? getBatteryLevel();
    string? getCpuInfo();
    long getElapsedRealtime();
    bool checkAssetsFileExist(NativeObject? activity, string path);
    bool appIsInstall(NativeObject? activity, string package);
    string? getAppSignatureValue(NativeObject? activity, string type);
    void addNetworkListener(NativeObject? activity, NativeProxy listener);
    void RemoveNetworkListener(NativeProxy listener);
}
