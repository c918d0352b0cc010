using Engine.Application;
using QUON.Common;

namespace QUON.HotUpdate;

/// <summary>What the operations of the update share.</summary>
public abstract class HotUpdateBaseOperation : AsyncOperationBase
{
    public const string RAW_CONFIG_PATH = "raw_config/";
    public const string TAG = "[HotUpdate]";

    private const long SpaceMargin = 200L << 20;

    /// <summary>Where the launch files are that came with the package.</summary>
    public static string GetStreamingRawConfigPath() => ResourcePath.streamingAssetWWWPath + RAW_CONFIG_PATH;

    /// <summary>Whether so many bytes can be stored. Space that nobody can tell counts as enough.</summary>
    public static bool EnoughSpace(long size)
    {
        long free = PluginTool.instance.GetInstallAssetsSDCardSize();
        return free <= 0 || size + SpaceMargin < free;
    }

    /// <summary>The question for the version service.</summary>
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

    /// <summary>One line of the operation's log.</summary>
    protected void LogStep(string text) => Log.Info($"{CommonDefine.HOTUPDATE} {GetType().Name}, {text}");

    protected void Succeed() => Status = EOperationStatus.Succeed;

    /// <summary>Ends the operation; the event tells why.</summary>
    protected void Fail(string error, string eventName, Dictionary<string, object?>? details = null)
    {
        Error = error;
        Status = EOperationStatus.Failed;
        SDKBIBridge.SendBIEvent(eventName, new(details ?? []) { ["error"] = error });
    }

    private static string Escaped(string value) => Uri.EscapeDataString(value);
}
