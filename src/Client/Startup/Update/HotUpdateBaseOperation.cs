using Engine.Application;
using QUON.Common;

namespace QUON.HotUpdate;

/// <summary>Base of the update's operations: version URLs, the disk space check, logging and failure events.</summary>
public abstract class HotUpdateBaseOperation : AsyncOperationBase
{
    public const string RAW_CONFIG_PATH = "raw_config/";
    public const string TAG = "[HotUpdate]";

    private const long SpaceMargin = 200L << 20;

    /// <summary>The folder of the built-in launch files, with a trailing slash.</summary>
    public static string GetStreamingRawConfigPath() => ResourcePath.streamingAssetWWWPath + RAW_CONFIG_PATH;

    /// <summary>True if the disk has room for this many bytes plus a margin, or if the free space is unknown.</summary>
    public static bool EnoughSpace(long size)
    {
        long free = PluginTool.instance.GetInstallAssetsSDCardSize();
        return free <= 0 || size + SpaceMargin < free;
    }

    /// <summary>Builds the request URL for the version service.</summary>
    public static string GetRemoteVersionUrl(string baseUrl)
    {
        string url = $"{baseUrl}?appVersion={Escaped(GameVersion.GetAppVersion())}&platform={CommonDefine.GetPlatform()}"
            + $"&channel={Escaped(GameVersion.GetChannel())}&deviceId={Escaped(DeviceUtils.GetDeviceInfo())}";
        if (GameVersion.GetEnv() is { Length: > 0 } env)
            url += $"&env={Escaped(env)}";
        if (GameVersion.GetUID() is > 0 and var uid)
            url += $"&uid={uid}";
        if (GameVersion.GetServerId() is > 0 and var serverId)
            url += $"&serverId={serverId}";
        return url;
    }

    public static void BILaunchVersionRequest(string url) =>
        SDKBIBridge.SendEvent(SDKBIBridge.LaunchVersionRequest, Json.Write(new Dictionary<string, object?> { ["domain"] = url }, JsonStyle.Members));

    public static void BILaunchBestVersionRequest(string url, double costTime) => SDKBIBridge.SendEvent(SDKBIBridge.LaunchVersionBestRequest,
        Json.Write(new Dictionary<string, object?> { ["domain"] = url, ["costTime"] = costTime }, JsonStyle.Members));

    public static void QuitGame() => App.Quit();

    /// <summary>Runs the current step. An exception fails the operation: the next frame would only repeat it.</summary>
    internal sealed override void InternalOnUpdate()
    {
        try
        {
            Step();
        }
        catch (Exception e)
        {
            Log.Exception(e);
            // An empty error would mean success.
            Abandon(e.Message.Length > 0 ? e.Message : e.GetType().Name);
        }
    }

    private protected abstract void Step();

    /// <summary>Fails the operation after an unexpected exception.</summary>
    private protected virtual void Abandon(string error)
    {
        InternalOnAbort();
        Error = error;
        Status = EOperationStatus.Failed;
    }

    /// <summary>Logs a line, prefixed with the operation's class name.</summary>
    protected void LogStep(string text) => Log.Info($"{CommonDefine.HOTUPDATE} {GetType().Name}, {text}");

    protected void Succeed() => Status = EOperationStatus.Succeed;

    /// <summary>Fails the operation and sends an analytics event with the error.</summary>
    protected void Fail(string error, string eventName, Dictionary<string, object?>? details = null)
    {
        Error = error;
        Status = EOperationStatus.Failed;
        SDKBIBridge.SendBIEvent(eventName, new(details ?? []) { ["error"] = error });
    }

    private static string Escaped(string value) => Uri.EscapeDataString(value);
}
