/*
 * Holds the package's version record, the version service's record and the server list in one
 * lazily created object behind static methods. A reply is parsed by ParseUpdateVersionData, can be
 * compared with the package by ValidUpdateVersion, and takes effect through SetUpdateVersion; the
 * client record must be set before that comparison. Getters fall back from the versions in use to
 * the update record and then to the package. The last reply, the user id and the server id are
 * also kept in the preferences, so they outlive Clear.
 */
using BrennAsset;
using ClientController;
using Engine.Application;

namespace QUON.Common;

/// <summary>What the client knows of versions and servers, from its own package and from the version service.</summary>
public sealed partial class GameVersion
{
    /// <summary>
    /// These keys name entries already saved on devices; changing one makes its saved value
    /// unreachable.
    /// </summary>
    public const string SAVE_KEY_UPDATE_VERSION = "QUON.SAVE.UPDATE_VERSION";
    public const string SAVE_KEY_CACHED_DOMAIN_LENGCY = "QUON.SAVE.CACHED_DOMAIN_LENGCY";
    public const string SAVE_KEY_UID = "QUON.SAVE.UID";
    public const string SAVE_KEY_SERVER_ID = "QUON.SAVE.SERVER_ID";
    public const string SAVE_KEY_APP_VERSION = "QUON.SAVE.APP_VERSION";
    public const string SAVE_KEY_CACHED_CFG_VERSION = "QUON.SAVE.CACHED_CFG_VERSION";
    public const string SAVE_KEY_CACHED_RES_VERSION = "QUON.SAVE.CACHED_RES_VERSION";

    private static GameVersion? instance;

    private ClientVersion? _clientVersion;
    private UpdateVersion? _updateVersion;
    private ServerListConfig? _serverlistConfig;
    private EUpdateVersionFrom _updateVersionFrom;
    /// <summary>
    /// Minus one means not yet read from the preferences, as distinct from 0, which ResetUID sets.
    /// </summary>
    private long _uid = -1;
    /// <summary>
    /// Zero means unknown, so GetServerId goes on searching.
    /// </summary>
    private int _serverId;
    private EServerIdFrom _serverIdFrom;
    private string _channel = "";
    /// <summary>
    /// Empty until an update has been applied; SetUpdateVersion empties them again.
    /// </summary>
    private string? _usedConfVersion, _usedResVersion;

    /// <summary>
    /// Subscribed once per process, so values held in memory do not carry over after the
    /// application ends.
    /// </summary>
    static GameVersion() => App.Ended += Clear;

    private GameVersion() { }

    /// <summary>Where the update version came from.</summary>
    public enum EUpdateVersionFrom
    {
        NONE = 0,
        /// <summary>The application's package.</summary>
        LOCAL = 1,
        /// <summary>The last reply of the service.</summary>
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

    /// <summary>Begins anew; what was saved stays.</summary>
    public static void Clear() => instance = null;

    public static void SetClientVersion(ClientVersion clientVersion)
    {
        Log.Info($"{CommonDefine.HOTUPDATE} GameVersion SetClientVersion: {clientVersion}");
        Instance._clientVersion = clientVersion;
    }

    /// <summary>
    /// Tells only that a record was set, not that its fields are filled.
    /// </summary>
    public static bool ValidClientVersion() => Instance._clientVersion != null;

    public static void SetServerlistConfig(ServerListConfig serverListConfig)
    {
        Log.Info($"{CommonDefine.HOTUPDATE} GameVersion SetServerlistConfig: {serverListConfig}");
        Instance._serverlistConfig = serverListConfig;
    }

    public static bool ValidServerListConfig() => Instance._serverlistConfig != null;

    public static ServerListConfig? GetServerListConfig() => Instance._serverlistConfig;

    public static void SetUpdateVersion(UpdateVersion? updateVersion, EUpdateVersionFrom from)
    {
        // The versions in use belong to the previous record. If they stayed, GetCfgVersion and
        // GetResVersion would go on returning them instead of the new ones. A null record is
        // allowed and makes the getters use their fallbacks.
        GameVersion store = Instance;
        (store._usedConfVersion, store._usedResVersion) = (null, null);
        (store._updateVersionFrom, store._updateVersion) = (from, updateVersion);
        ClearLoginServerInfo();
        Log.Info($"{CommonDefine.HOTUPDATE} GameVersion SetUpdateVersion: {updateVersion},updateVersionSource:{from}");
    }

    public static EUpdateVersionFrom GetUpdateVersionFrom() => Instance._updateVersionFrom;

    /// <summary>Reads a whole reply of the version service. Its own refusal comes as code and text.</summary>
    public static (UpdateVersion? UpdateVersion, int ErrorCode, string? Error) ParseUpdateVersionData(string? json)
    {
        // Code 0 alone does not mean success: empty input gives no record, code 0 and no text.
        // Callers must test the record for null.
        if (string.IsNullOrEmpty(json))
            return (null, 0, null);
        try
        {
            // The exceptions thrown here and below for missing content are caught by this method's
            // own handler and become ERR_ERROR with their message.
            UpdateVersionResponse response = Json.Read<UpdateVersionResponse>(json, JsonStyle.Members) ?? throw new InvalidDataException("The reply is null.");
            if (!response.IsSuccess())
            {
                Log.Error($"{CommonDefine.HOTUPDATE} ParseUpdateVersionData,json:{json}, errCode:{response.retCode}, err:{response.retMsg}");
                return (null, response.retCode, response.retMsg);
            }

            UpdateVersion record = response.data ?? throw new InvalidDataException("The reply has no data.");
            // Afterwards the lists can be used alone, whether the service sent a list or one
            // joined text.
            record.appDownloadUrls = Split(record.appDownloadUrls, record.appDownloadUrl);
            record.confDownloadUrls = Split(record.confDownloadUrls, record.confDownloadUrl);
            record.resDownloadUrls = Split(record.resDownloadUrls, record.resDownloadUrl);
            return (record, 0, null);
        }
        catch (Exception e)
        {
            Log.Error($"{CommonDefine.HOTUPDATE} ParseUpdateVersionData,json:{json}, Exception:{e.Message}");
            return (null, (int)EUpdateVersionErrorCode.ERR_ERROR, e.Message);
        }

        // A filled list wins. Otherwise "a;b" becomes the two entries "a" and "b"; if the single
        // text is empty too, the list stays null or empty.
        static string[]? Split(string[]? list, string? single) => list is { Length: > 0 } || string.IsNullOrEmpty(single) ? list : single.Split(';');
    }

    /// <summary>The last good reply of the version service.</summary>
    public static (UpdateVersion? UpdateVersion, int ErrorCode, string? Error) TryGetCachedUpdateVersion()
    {
        try
        {
            return ParseUpdateVersionData(Preferences.GetText(SAVE_KEY_UPDATE_VERSION));
        }
        catch (Exception e)
        {
            // Parsing handles its own errors, so this is for preferences that can't be read. The
            // result is the same as for an empty reply.
            Log.Exception(e);
            return (null, 0, null);
        }
    }

    public static void SaveUpdateVersion2Cache(string? json)
    {
        // The raw reply is saved so that reading it back takes the same path as a fresh one. An
        // empty reply leaves the saved one in place.
        if (!string.IsNullOrEmpty(json))
            Store(() => Preferences.SetText(SAVE_KEY_UPDATE_VERSION, json));
    }

    public static void ClearCachedUpdateVersion() => Store(() => Preferences.Delete(SAVE_KEY_UPDATE_VERSION));

    /// <summary>Whether a record names versions that are no older than those of the application's package.</summary>
    public static bool ValidUpdateVersion(UpdateVersion? updateVersion) =>
        updateVersion != null && Instance._clientVersion is { } client
        && IsNoOlder(updateVersion.resVersion, client.resVersion) && IsNoOlder(updateVersion.confVersion, client.cfgVersion);

    /// <summary>The application's version.</summary>
    public static string GetAppVersion() => Instance._clientVersion?.appVersion is { Length: > 0 } version ? version : App.Version;

    /// <summary>The configuration's version: the one in use, else the one to be fetched, else the application's own.</summary>
    public static string GetCfgVersion()
    {
        GameVersion store = Instance;
        // Only the version in use is tested for being empty. In the rest of the chain just null
        // moves on, so an empty confVersion in the update record is returned as it is.
        return !string.IsNullOrEmpty(store._usedConfVersion) ? store._usedConfVersion : store._updateVersion?.confVersion ?? store._clientVersion?.cfgVersion ?? "";
    }

    public static string GetResVersion()
    {
        GameVersion store = Instance;
        return !string.IsNullOrEmpty(store._usedResVersion) ? store._usedResVersion : store._updateVersion?.resVersion ?? store._clientVersion?.resVersion ?? "";
    }

    public static string GetProtoVersion() => Instance._updateVersion?.protoVersion ?? Instance._clientVersion?.protoVersion ?? "";

    /// <summary>
    /// Names only the update's target, without falling back to the package; empty means that there
    /// is no record or that it has no version.
    /// </summary>
    public static string GetUpdateCfgVersion() => Instance._updateVersion?.confVersion ?? "";

    public static string GetUpdateResVersion() => Instance._updateVersion?.resVersion ?? "";

    public static string GetClientCfgVersion() => Instance._clientVersion?.cfgVersion ?? "";

    public static string GetClientResVersion() => Instance._clientVersion?.resVersion ?? "";

    /// <summary>
    /// Every name other than the configuration package's gets the resource version.
    /// </summary>
    public static string GetVersion(string packageName) => packageName == BrennAssetDefine.CorvoPackageName ? GetCfgVersion() : GetResVersion();

    /// <summary>The version of a package that came with the application.</summary>
    public static string GetClientVersion(string packageName) => packageName == BrennAssetDefine.CorvoPackageName ? GetClientCfgVersion() : GetClientResVersion();

    /// <summary>
    /// Null or empty is accepted and returns GetCfgVersion to its fallbacks, whereas
    /// SetUsedResVersion ignores such values.
    /// </summary>
    public static void SetUsedConfVersion(string? version) => Instance._usedConfVersion = version;

    public static void SetUsedResVersion(string? version)
    {
        if (!string.IsNullOrEmpty(version))
            Instance._usedResVersion = version;
    }

    public static string GetEnv() => Instance._clientVersion?.env ?? "";

    /// <summary>
    /// Null or empty makes the next GetChannel work out the channel again.
    /// </summary>
    public static void SetChannel(string? channel) => Instance._channel = channel ?? "";

    public static string GetChannel()
    {
        // The first result is kept, so the client's record should be set before the first call:
        // without a record or a set channel, "default" is stored and stays until SetChannel.
        GameVersion store = Instance;
        if (store._channel.Length == 0)
            store._channel = store._clientVersion?.channel ?? "";
        if (store._channel.Length == 0)
            store._channel = "default";
        return store._channel;
    }

    /// <summary>
    /// Without an update record the two strategies differ: nothing is done about the application,
    /// while resources are force-updated.
    /// </summary>
    public static EAppUpdateStrategy GetAppUpdateStrategy() => Instance._updateVersion?.GetAppUpdateStrategy() ?? EAppUpdateStrategy.DoNothing;

    public static EResUpdateStrategy GetResUpdateStrategy() => Instance._updateVersion?.GetResUpdateStrategy() ?? EResUpdateStrategy.ForceUpdate;

    public static string GetRecommendAppVersion() => Instance._updateVersion?.recommendAppVersion ?? "";

    public static string GetRecommandAppAddr() => Instance._updateVersion?.appDownloadUrl ?? "";

    public static int GetRecommendAppSizeM() => 0;

    public static int GetSdkServerType() => Instance._updateVersion?.sdkServerType ?? 3;

    public static int GetGameServerStatus() => Instance._updateVersion?.serverStatus ?? 0;

    public static void SetUID(long uid)
    {
        // Writes only on a change. As the field starts at -1, a first call with 0 is saved too. A
        // failed write still leaves the new id in memory.
        if (uid != Instance._uid)
            Store(() => Preferences.SetText(SAVE_KEY_UID, uid.ToString(System.Globalization.CultureInfo.InvariantCulture)));
        Instance._uid = uid;
    }

    public static void ResetUID() => SetUID(0);

    public static long GetUID()
    {
        if (Instance._uid < 0)
        {
            // Text that is not a number is replaced by a saved 0, so the next start reads a valid
            // value.
            if (long.TryParse(Preferences.GetText(SAVE_KEY_UID, "0"), System.Globalization.CultureInfo.InvariantCulture, out long saved))
                Instance._uid = saved;
            else
                SetUID(0);
        }

        return Instance._uid;
    }

    public static void SetServerId(int serverId, EServerIdFrom from)
    {
        GameVersion store = Instance;
        // Compared with the id in memory, not with the saved one.
        if (serverId != store._serverId)
            Store(() => Preferences.SetInt(SAVE_KEY_SERVER_ID, serverId));
        (store._serverIdFrom, store._serverId) = (from, serverId);
    }

    public static void ResetServerId() => SetServerId(0, EServerIdFrom.FROM_MANUAL_SET);

    /// <summary>The saved server, else the one that the version service names.</summary>
    public static int GetServerId()
    {
        // Looks in memory, then in the preferences, then in the update record, and takes the first
        // id above 0. While none is found, each call searches again, so a record that arrives
        // later is still noticed.
        GameVersion store = Instance;
        if (store._serverId > 0)
            return store._serverId;
        store._serverId = Preferences.GetInt(SAVE_KEY_SERVER_ID);
        if (store._serverId > 0)
        {
            store._serverIdFrom = EServerIdFrom.FROM_CACHE;
            return store._serverId;
        }

        // An id from the service is kept in memory only and is not written to the preferences
        // here.
        store._serverId = store._updateVersion?.serverId ?? 0;
        if (store._serverId > 0)
            store._serverIdFrom = EServerIdFrom.FROM_UPDATE_VERSION;
        return store._serverId;
    }

    private static bool IsNoOlder(string? updateVersion, string? clientVersion)
    {
        if (string.IsNullOrEmpty(updateVersion))
            return false;
        try
        {
            // Parts are compared as numbers, so 1.10.0 is newer than 1.9.0, and equal versions
            // pass. A part left out ranks below 0: with 1.2.0 in the package, an update to 1.2 is
            // refused.
            if (Version.Parse(clientVersion!) <= Version.Parse(updateVersion))
                return true;
            Log.Error($"ValidUpdateVersion Error,updateV:{updateVersion}, clientV:{clientVersion}");
        }
        catch (Exception e)
        {
            // A missing client version or text that is not a version, such as "5", throws and
            // counts as older, so the record is rejected.
            Log.Error($"ValidUpdateVersion,Exception:{e.Message},updateV:{updateVersion}, clientV:{clientVersion}");
        }

        return false;
    }

    /// <summary>Writes to the saved preferences at once. A store that can't be written costs no more than a log line.</summary>
    private static void Store(Action change)
    {
        try
        {
            // The change and the save share one handler, so a failure in either is only logged and
            // callers go on with their values in memory.
            change();
            Preferences.Save();
        }
        catch (Exception e)
        {
            Log.Exception(e);
        }
    }
}
