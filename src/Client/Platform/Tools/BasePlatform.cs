/*
 * Defines the operations that StageTools forwards to the platform object, which it creates on
 * first use as an AndroidPlatform. An implementation must supply all of them, if need be with an
 * empty body, as AndroidPlatform does for the status bar.
 */
namespace Open.Tools.Platform;

/// <summary>The platform-specific operations behind <see cref="StageTools"/>.</summary>
public abstract class BasePlatform
{
    protected BasePlatform() { }

    public abstract void ShowDialog(string title, string message);
    public abstract long FreeDiskSize();
    public abstract long MemoryUsage();
    public abstract long MemoryAvailable();
    public abstract void CopyToClipboard(string text);
    public abstract string? PasteFromClipboard();
    public abstract bool IsNotchScreen();
    public abstract int GetOffsetSafeArea();
    public abstract void TryHideStatusBar(bool hidden);
    public abstract void SystemShare(string? text, string? url, byte[]? image);
    public abstract void Restart();
    public abstract void CopyAssetsFile(string? srcFile, string? destFile);
    public abstract int GetNetState();
    public abstract float GetBatteryLevel();
    public abstract string? GetCPUInfo();
    public abstract long GetElapsedRealtime();
    public abstract KXNetWorkType GetNetworkState();
    /// <summary>
    /// The callback receives the connected state and the type. Adding and removing must be paired
    /// by the same delegate, since removal looks for an equal one.
    /// </summary>
    public abstract void AddNetworkListener(Action<bool, KXNetWorkType> callback);
    public abstract void RemoveNetworkListener(Action<bool, KXNetWorkType> callback);
}
