using BrennAsset;
using ClientController;
using Engine.Application;

namespace QUON.Common;

/// <summary>The client's versions and servers, from the built-in launch files and from the version service.</summary>
public sealed partial class GameVersion
{
    public const string SAVE_KEY_UPDATE_VERSION = "QUON.SAVE.UPDATE_VERSION";
    public const string SAVE_KEY_CACHED_DOMAIN_LENGCY = "QUON.SAVE.CACHED_DOMAIN_LENGCY";
    public const string SAVE_KEY_UID = "QUON.SAVE.UID";
    public const string SAVE_KEY_SERVER_ID = "QUON.SAVE.SERVER_ID";
    public const string SAVE_KEY_APP_VERSION = "QUON.SAVE.APP_VERSION";
    public const string SAVE_KEY_CACHED_CFG_VERSION = "QUON.SAVE.CACHED_CFG_VERSION";
    public const string SAVE_KEY_CACHED_RES_VERSION = "QUON.SAVE.CACHED_RES_VERSION";

    private const int MaxLogged = 10_000;

    private static GameVersion? instance;

    private ClientVersion? clientVersion;
    private UpdateVersion? updateVersion;
    private ServerListConfig? serverlistConfig;
    private EUpdateVersionFrom updateVersionFrom;
    private long uid = -1;
    private int serverId;
    [System.Diagnostics.CodeAnalysis.SuppressMessage("Style", "IDE0052", Justification = "Shows in the debugger where the server id came from.")]
    private EServerIdFrom serverIdFrom;
    private string channel = "";
    private string? usedConfVersion, usedResVersion;

    static GameVersion() => App.Ended += Clear;

    private GameVersion() { }

    /// <summary>Where the update version came from.</summary>
    public enum EUpdateVersionFrom
    {
        NONE = 0,
        /// <summary>The built-in "update_version.json".</summary>
        LOCAL = 1,
        /// <summary>The last saved reply of the version service.</summary>
        CACHE = 2,
        REMOTE = 3,
    }

    public enum EServerIdFrom
    {
        NONE = 0,
        FROM_CACHE = 1,
        FROM_MANUAL_SET = 2,
        FROM_UPDATE_VERSION = 3,
    }

    public static GameVersion Instance => instance ??= new GameVersion();

    /// <summary>Resets all state in memory. Saved preferences stay.</summary>
    public static void Clear() => instance = null;

    public static void SetClientVersion(ClientVersion clientVersion)
    {
        Log.Info($"{CommonDefine.HOTUPDATE} GameVersion SetClientVersion: {clientVersion}");
        Instance.clientVersion = clientVersion;
    }

    public static bool ValidClientVersion() => Instance.clientVersion != null;

    public static void SetServerlistConfig(ServerListConfig serverListConfig)
    {
        Log.Info($"{CommonDefine.HOTUPDATE} GameVersion SetServerlistConfig: {serverListConfig}");
        Instance.serverlistConfig = serverListConfig;
    }

    public static bool ValidServerListConfig() => Instance.serverlistConfig != null;

    public static ServerListConfig? GetServerListConfig() => Instance.serverlistConfig;

    public static void SetUpdateVersion(UpdateVersion? updateVersion, EUpdateVersionFrom from)
    {
        GameVersion store = Instance;
        (store.usedConfVersion, store.usedResVersion) = (null, null);
        (store.updateVersionFrom, store.updateVersion) = (from, updateVersion);
        ClearLoginServerInfo();
        Log.Info($"{CommonDefine.HOTUPDATE} GameVersion SetUpdateVersion: {updateVersion},updateVersionSource:{from}");
    }

    public static EUpdateVersionFrom GetUpdateVersionFrom() => Instance.updateVersionFrom;

    /// <summary>Parses a reply of the version service. For a refusal or invalid JSON, the record is null and the error code and text are set.</summary>
    public static (UpdateVersion? UpdateVersion, int ErrorCode, string? Error) ParseUpdateVersionData(string? json)
    {
        if (string.IsNullOrEmpty(json))
            return (null, 0, null);
        try
        {
            UpdateVersionResponse response = Json.ReadReceived<UpdateVersionResponse>(json, JsonStyle.Members) ?? throw new InvalidDataException("The reply is null.");
            if (!response.IsSuccess())
            {
                Log.Error($"{CommonDefine.HOTUPDATE} ParseUpdateVersionData,json:{Excerpt(json)}, errCode:{response.retCode}, err:{response.retMsg}");
                return (null, response.retCode, response.retMsg);
            }

            UpdateVersion record = response.data ?? throw new InvalidDataException("The reply has no data.");
            record.appDownloadUrls = Split(record.appDownloadUrls, record.appDownloadUrl);
            record.confDownloadUrls = Split(record.confDownloadUrls, record.confDownloadUrl);
            record.resDownloadUrls = Split(record.resDownloadUrls, record.resDownloadUrl);
            return (record, 0, null);
        }
        catch (Exception e)
        {
            Log.Error($"{CommonDefine.HOTUPDATE} ParseUpdateVersionData,json:{Excerpt(json)}, Exception:{e.Message}");
            // Players see this text, for example behind the login page of a public network.
            return (null, (int)EUpdateVersionErrorCode.ERR_ERROR, "The version service's answer can't be read.");
        }

        static string[]? Split(string[]? list, string? single) => list is { Length: > 0 } || string.IsNullOrEmpty(single) ? list : single.Split(';');
    }

    /// <summary>The beginning of a received text, for the log.</summary>
    internal static string Excerpt(string text) => text.Length <= MaxLogged ? text : $"{text.AsSpan(0, MaxLogged)}... ({text.Length} characters)";

    /// <summary>Parses the last saved reply of the version service; the record is null if there is none.</summary>
    public static (UpdateVersion? UpdateVersion, int ErrorCode, string? Error) TryGetCachedUpdateVersion()
    {
        try
        {
            return ParseUpdateVersionData(Preferences.GetText(SAVE_KEY_UPDATE_VERSION));
        }
        catch (Exception e)
        {
            Log.Exception(e);
            return (null, 0, null);
        }
    }

    public static void SaveUpdateVersion2Cache(string? json)
    {
        if (!string.IsNullOrEmpty(json))
            Store(() => Preferences.SetText(SAVE_KEY_UPDATE_VERSION, json));
    }

    public static void ClearCachedUpdateVersion() => Store(() => Preferences.Delete(SAVE_KEY_UPDATE_VERSION));

    /// <summary>True if the record's resource and configuration versions are no older than the built-in ones.</summary>
    public static bool ValidUpdateVersion(UpdateVersion? updateVersion) =>
        updateVersion != null && Instance.clientVersion is { } client
        && IsNoOlder(updateVersion.resVersion, client.resVersion) && IsNoOlder(updateVersion.confVersion, client.cfgVersion);

    /// <summary>The application's version from "client_version.json", or else the engine's setting.</summary>
    public static string GetAppVersion() => Instance.clientVersion?.appVersion is { Length: > 0 } version ? version : App.Version;

    /// <summary>The configuration version: the one in use, else the one to update to, else the built-in one.</summary>
    public static string GetCfgVersion()
    {
        GameVersion store = Instance;
        return !string.IsNullOrEmpty(store.usedConfVersion)
            ? store.usedConfVersion
            : store.updateVersion?.confVersion ?? store.clientVersion?.cfgVersion ?? "";
    }

    public static string GetResVersion()
    {
        GameVersion store = Instance;
        return !string.IsNullOrEmpty(store.usedResVersion) ? store.usedResVersion : store.updateVersion?.resVersion ?? store.clientVersion?.resVersion ?? "";
    }

    public static string GetProtoVersion() => Instance.updateVersion?.protoVersion ?? Instance.clientVersion?.protoVersion ?? "";

    public static string GetUpdateCfgVersion() => Instance.updateVersion?.confVersion ?? "";

    public static string GetUpdateResVersion() => Instance.updateVersion?.resVersion ?? "";

    public static string GetClientCfgVersion() => Instance.clientVersion?.cfgVersion ?? "";

    public static string GetClientResVersion() => Instance.clientVersion?.resVersion ?? "";

    public static string GetVersion(string packageName) => packageName == BrennAssetDefine.CorvoPackageName ? GetCfgVersion() : GetResVersion();

    /// <summary>The version of a package that came with the application.</summary>
    public static string GetClientVersion(string packageName) =>
        packageName == BrennAssetDefine.CorvoPackageName ? GetClientCfgVersion() : GetClientResVersion();

    public static void SetUsedConfVersion(string? version) => Instance.usedConfVersion = version;

    public static void SetUsedResVersion(string? version)
    {
        if (!string.IsNullOrEmpty(version))
            Instance.usedResVersion = version;
    }

    public static string GetEnv() => Instance.clientVersion?.env ?? "";

    public static void SetChannel(string? channel) => Instance.channel = channel ?? "";

    public static string GetChannel()
    {
        GameVersion store = Instance;
        if (store.channel.Length == 0)
            store.channel = store.clientVersion?.channel ?? "";
        if (store.channel.Length == 0)
            store.channel = "default";
        return store.channel;
    }

    public static EAppUpdateStrategy GetAppUpdateStrategy() => Instance.updateVersion?.GetAppUpdateStrategy() ?? EAppUpdateStrategy.DoNothing;

    public static EResUpdateStrategy GetResUpdateStrategy() => Instance.updateVersion?.GetResUpdateStrategy() ?? EResUpdateStrategy.ForceUpdate;

    public static string GetRecommendAppVersion() => Instance.updateVersion?.recommendAppVersion ?? "";

    public static string GetRecommandAppAddr() => Instance.updateVersion?.appDownloadUrl ?? "";

    public static int GetRecommendAppSizeM() => 0;

    public static int GetSdkServerType() => Instance.updateVersion?.sdkServerType ?? 3;

    public static int GetGameServerStatus() => Instance.updateVersion?.serverStatus ?? 0;

    public static void SetUID(long uid)
    {
        if (uid != Instance.uid)
            Store(() => Preferences.SetText(SAVE_KEY_UID, uid.ToString(System.Globalization.CultureInfo.InvariantCulture)));
        Instance.uid = uid;
    }

    public static void ResetUID() => SetUID(0);

    public static long GetUID()
    {
        if (Instance.uid < 0)
        {
            if (long.TryParse(Preferences.GetText(SAVE_KEY_UID, "0"), System.Globalization.CultureInfo.InvariantCulture, out long saved))
                Instance.uid = saved;
            else
                SetUID(0);
        }

        return Instance.uid;
    }

    public static void SetServerId(int serverId, EServerIdFrom from)
    {
        GameVersion store = Instance;
        if (serverId != store.serverId)
            Store(() => Preferences.SetInt(SAVE_KEY_SERVER_ID, serverId));
        (store.serverIdFrom, store.serverId) = (from, serverId);
    }

    public static void ResetServerId() => SetServerId(0, EServerIdFrom.FROM_MANUAL_SET);

    /// <summary>The saved server ID, else the one from the version service, else 0.</summary>
    public static int GetServerId()
    {
        GameVersion store = Instance;
        if (store.serverId > 0)
            return store.serverId;
        store.serverId = Preferences.GetInt(SAVE_KEY_SERVER_ID);
        if (store.serverId > 0)
        {
            store.serverIdFrom = EServerIdFrom.FROM_CACHE;
            return store.serverId;
        }

        store.serverId = store.updateVersion?.serverId ?? 0;
        if (store.serverId > 0)
            store.serverIdFrom = EServerIdFrom.FROM_UPDATE_VERSION;
        return store.serverId;
    }

    private static bool IsNoOlder(string? updateVersion, string? clientVersion)
    {
        if (string.IsNullOrEmpty(updateVersion))
            return false;
        try
        {
            if (Version.Parse(clientVersion!) <= Version.Parse(updateVersion))
                return true;
            Log.Error($"ValidUpdateVersion Error,updateV:{updateVersion}, clientV:{clientVersion}");
        }
        catch (Exception e)
        {
            Log.Error($"ValidUpdateVersion,Exception:{e.Message},updateV:{updateVersion}, clientV:{clientVersion}");
        }

        return false;
    }

    /// <summary>Changes the preferences and saves them immediately. A failure is only logged.</summary>
    private static void Store(Action change)
    {
        try
        {
            change();
            Preferences.Save();
        }
        catch (Exception e)
        {
            Log.Exception(e);
        }
    }
}
