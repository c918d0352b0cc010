using ClientKit;
using Engine.Application;

namespace Plugins.ORVKStageMailSDK;

/// <summary>The remote mail settings with their defaults. Switches are on when they are exactly 1.</summary>
public class MailConfig
{
    private const long DefaultReconnectWindow = 3_600_000;

    public string? serverApiSecret = DefaultSecret;
    public string? serverApiUrl = "";
    public int pullAllSwitch;
    public int disableSDK;
    public int enableInitUpdateTime = 1;
    public int isShowConsoleLog;
    public int writeLogToFile = 1;
    public int pullCountPerTimes = 1000;
    public int pullAllFromServerVersion;
    public long pullUpdateBeforeSecond;
    public int notifyUpdatePerTime = 20;
    public long pullMillisecondOnReconnect = DefaultReconnectWindow;
    public int optUnreadOrUnrewardMailCount;
    public int logToFile = 1;

    /// <summary>The day, as yyyyMMdd, whose log file the service wants uploaded.</summary>
    public long logUploadDate;

    /// <summary>1 turns downloads from the content network off.</summary>
    public int cdnContent;

    /// <summary>1 turns the event log on. Its key in the remote settings is "biSwitch".</summary>
    public int biTrackSwitch;

    // These three are never read from the remote settings; only the game sets them.
    public long targetUid;
    public bool clear;
    public int version;

    public bool IsDisableSDK => disableSDK == 1;

    /// <summary>True for 0, unlike the other switches.</summary>
    public bool IsoptUnreadOrUnrewardMailCount => optUnreadOrUnrewardMailCount == 0;

    private static string DefaultSecret => Settings.Text("Kit.ApiSecret");

    /// <summary>The base URL for uploads and the local store: the configured one, else the default for the player's server type.</summary>
    public string getServerApiUrl()
    {
        if (!string.IsNullOrEmpty(serverApiUrl))
            return serverApiUrl;
        int serverType = MailController.getInstance().serverType;
        if (serverType is < 0 or > 3)
            ORVKMailSDKLog.LogError($"serverType not found! serverType = {serverType}");
        string url = ServiceHosts.Service(0, serverType);
        ORVKMailSDKLog.Log($"MailConfig拉取配置未配置域名，根据servertype（{serverType}）使用默认域名.baseUrl:{url}");
        return url;
    }

    /// <summary>The configured secret, else the setting "Kit.ApiSecret". Never log it.</summary>
    public string GetServerApiSecret() => string.IsNullOrEmpty(serverApiSecret) ? DefaultSecret : serverApiSecret;

    public bool IsOptUnreadOrUnrewardMailCount() => IsoptUnreadOrUnrewardMailCount;

    public bool LogToFile() => logToFile == 1;

    public bool getBiSwitch() => biTrackSwitch == 1;

    /// <summary>True when the content network must not be used.</summary>
    public bool getCDNContent() => cdnContent == 1;

    public long GetUploadLogDate() => logUploadDate;

    public int getUpLoadVersion() => version;

    public bool ClearUpLoadVersion() => clear;

    public int GetPullCountPerTimes() => pullCountPerTimes;

    public int getNotifyUpdatePerTime() => notifyUpdatePerTime;

    public int getPullAllFromServerVersion() => pullAllFromServerVersion;

    public int getPullAllSwitch() => pullAllSwitch;

    public long getPullMillisecondOnReconnect() => pullMillisecondOnReconnect > 0 ? pullMillisecondOnReconnect : DefaultReconnectWindow;

    /// <summary>Whether this role is asked for an upload that it hasn't made yet.</summary>
    public bool getUpLoad(long roleId, int catchVersion) => roleId == targetUid && catchVersion < version;
}
