using System.Globalization;
using ClientKit;
using Engine.Application;
using Package.Runtime.CommonUtils;
using Package.Runtime.MiniRunTime;

namespace Plugins.ORVKStageMailSDK;

/// <summary>The mail SDK's tuning constants, remote settings, game settings and per-user storage. Readable from any thread.</summary>
public static class ConfigManager
{
    public const string TAG = nameof(ConfigManager);
    public const string sHttpMessageCompressSign_GZIP = "gzip";

    /// <summary>In milliseconds.</summary>
    public const int mHttpRequestTimeout = 45000;
    public const int mHttpRequestRetry = 5;
    public const int mInitGetMailContentCount = 20;
    public const int mHttpGetUpdatedMailMinCount = 500;
    public const int mHttpGetUpdatedMailMaxCount = 1600;

    /// <summary>In MiB.</summary>
    public const int DefaultMailContentSizeThresholdForFile = 1;
    public const int sqliteConnectPoolCount = 5;
    public const int CDNContentHandlerPoolCount = 5;

    private const int NotSet = -1;
    private const int Production = 3;

    /// <summary>In MiB; -1 selects <see cref="DefaultMailContentSizeThresholdForFile"/>.</summary>
    public static int mMailContentSizeThresholdForFile = NotSet;
    public static ORVKMailGameConfig mGameConfig = new();

    // Created on first use, because its default secret comes from the settings of the running app.
    private static MailConfig? mailConfig;
    private static volatile Tuple<string?, PersistenceImpl>? persistence;

    static ConfigManager() => MailShutdown.Register();

    public static string sDotURL => ServiceHosts.Service(0, Production) + "/public/client_log";

    public static string sOrvkUploaURL => ServiceHosts.Service(0, Production) + "/assets/upload";

    public static string sContentCDNURL => ServiceHosts.FirstContent;

    public static string RootCacheDir => Folders.Persistent;

    /// <summary>Starts the web-session link, which answers through <see cref="InitConfigCallBack"/>.</summary>
    public static void InitConfig(string? appId, string? deviceId, string userId, int serverId, int serverType) =>
        WebSessionManager.Instance.InitWebSessionSDK(appId, userId, serverId);

    /// <summary>Takes the remote settings and continues the live client's start-up unless they disable the SDK. Runs on the link's thread.</summary>
    public static void InitConfigCallBack(string? mailConfigJson)
    {
        try
        {
            MailControllerMini client = MailControllerMini.getInstance();
            if (client.CheckDestory())
                return;
            ParseMailConfig(mailConfigJson);
            if (getConfig().IsDisableSDK)
                ORVKMailSDKLog.Log("Mail sdk ISDisable!");
            else
                client.InitConfigCallBack();
        }
        catch (Exception e)
        {
            ORVKMailSDKLog.LogError($"{TAG}:InitConfigCallBack-err:{e}");
        }
    }

    /// <summary>Replaces the remote settings as a whole. One unreadable number resets all of them to their defaults, secret and URL included.</summary>
    public static void ParseMailConfig(string? mailConfigJson)
    {
        if (string.IsNullOrEmpty(mailConfigJson))
            ORVKMailSDKLog.LogError("ConfigManager.ParseMailConfig: mailConfigJson is null or rmpty.");
        ORVKMailSDKLog.Log("ConfigManager.ParseMailConfig(): mailConfigJson: " + Secrets.Mask(mailConfigJson));
        MailConfig parsed;
        try
        {
            parsed = Parse(new JsonParserEZ(mailConfigJson));
        }
        catch (Exception e)
        {
            ORVKMailSDKLog.LogError($"ConfigManager.ParseMailConfig: {e}");
            parsed = new MailConfig();
        }

        Volatile.Write(ref mailConfig, parsed);
    }

    /// <summary>The current remote settings; the defaults until some have arrived.</summary>
    public static MailConfig getConfig() => LazyInitializer.EnsureInitialized(ref mailConfig, static () => new MailConfig());

    public static ORVKMailGameConfig getGameConfig() => mGameConfig;

    /// <summary>Null keeps the previous settings.</summary>
    public static void setGameConfig(ORVKMailGameConfig? gameConfig) => mGameConfig = gameConfig ?? mGameConfig;

    public static int getSqliteConnectPoolCount() => sqliteConnectPoolCount;

    public static string getCacheDir() => RootCacheDir;

    /// <summary>A user's saved values. Only the last user's object is cached.</summary>
    public static PersistenceImpl getPersistence(string? uid)
    {
        Tuple<string?, PersistenceImpl>? cached = persistence;
        if (uid == null || cached?.Item1 != uid)
            persistence = cached = new(uid, new PersistenceImpl(uid));
        return cached.Item2;
    }

    public static int getMailContentSizeThresholdForFile() =>
        mMailContentSizeThresholdForFile == NotSet ? DefaultMailContentSizeThresholdForFile : mMailContentSizeThresholdForFile;

    /// <summary>Whether a content of this size belongs in a file rather than in the database.</summary>
    public static bool CheckMailContentToFile(int countOfBytes) => countOfBytes / 1024 >= getMailContentSizeThresholdForFile() * 1024L;

    /// <summary>Has no effect: the settings outlive <c>destroyMailSDK</c>.</summary>
    public static void Destroy()
    {
    }

    internal static bool IsCheckInitUpdatetime() => getConfig().enableInitUpdateTime == 1;

    internal static bool ISShowConsoleLog() => getConfig().isShowConsoleLog == 1;

    internal static bool IsWriteLogFile() => getConfig().writeLogToFile == 1;

    internal static void Reset()
    {
        mMailContentSizeThresholdForFile = NotSet;
        mGameConfig = new();
        mailConfig = null;
        persistence = null;
    }

    private static MailConfig Parse(JsonParserEZ json)
    {
        var config = new MailConfig { serverApiSecret = json["serverApiSecret"], serverApiUrl = json["serverApiUrl"]?.Replace("\\/", "/") };
        ORVKMailSDKLog.Log("serverApiUrl :: " + Secrets.Mask(config.serverApiUrl));
        config.pullAllSwitch = Number(json, "pullAllSwitch") ?? config.pullAllSwitch;
        config.disableSDK = Number(json, "disableSDK") ?? config.disableSDK;
        config.enableInitUpdateTime = Number(json, "enableInitUpdateTime") ?? config.enableInitUpdateTime;
        config.isShowConsoleLog = Number(json, "isShowConsoleLog") ?? config.isShowConsoleLog;
        config.writeLogToFile = Number(json, "writeLogToFile") ?? config.writeLogToFile;
        config.pullCountPerTimes = Number(json, "pullCountPerTimes") ?? config.pullCountPerTimes;
        config.pullAllFromServerVersion = Number(json, "pullAllFromServerVersion") ?? config.pullAllFromServerVersion;
        config.pullUpdateBeforeSecond = Number(json, "pullUpdateBeforeSecond") ?? config.pullUpdateBeforeSecond;
        config.notifyUpdatePerTime = Number(json, "notifyUpdatePerTime") ?? config.notifyUpdatePerTime;
        config.pullMillisecondOnReconnect = Number(json, "pullMillisecondOnReconnect") ?? config.pullMillisecondOnReconnect;
        config.optUnreadOrUnrewardMailCount = Number(json, "optUnreadOrUnrewardMailCount") ?? config.optUnreadOrUnrewardMailCount;
        config.logToFile = Number(json, "logToFile") ?? config.logToFile;
        config.logUploadDate = Number(json, "logUploadDate") ?? config.logUploadDate;
        config.cdnContent = Number(json, "cdnContent") ?? config.cdnContent;
        config.biTrackSwitch = Number(json, "biSwitch") ?? config.biTrackSwitch;
        return config;
    }

    /// <summary>Reads a decimal number, truncated and clamped to 32 bits; null when the key is missing, null or empty.</summary>
    private static int? Number(JsonParserEZ json, string key)
    {
        if (json[key] is not { Length: > 0 } text || text == "null")
            return null;
        // The message leaves the text out: in a damaged configuration it can be a neighbouring value, such as the secret.
        if (!double.TryParse(text, NumberStyles.Float | NumberStyles.AllowThousands, CultureInfo.InvariantCulture, out double value) || double.IsNaN(value))
            throw new FormatException($"The value of \"{key}\" is not a number.");
        return (int)Math.Clamp(value, int.MinValue, int.MaxValue);
    }
}
