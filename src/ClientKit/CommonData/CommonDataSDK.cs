using ClientKit;
using Engine.Application;
using Engine.Assets;
using Engine.Scene;

namespace Plugins.ORVKCommonDataSDK;

/// <summary>Entry point for the data that all SDKs share: the player's identity, the remote configuration and the service URLs. Main thread only.</summary>
public static class CommonDataSDK
{
    private const string TAG = nameof(CommonDataSDK);

    private static bool isInit;

    static CommonDataSDK() => App.Ended += Reset;

    public static string? AppId { get; private set; }
    public static string? DeviceId { get; private set; }
    public static string? UserId { get; private set; }
    public static int ServerId { get; private set; }
    public static int ServerType { get; private set; }
    public static int DomainType { get; private set; }

    public static int GetServerType() => ServerType;

    /// <summary>
    /// Sets the identity and opens the user store. Logs an error and does nothing if the app id or user id is empty.
    /// Later calls are ignored: to switch the app or user, call <see cref="Destroy"/> first.
    /// </summary>
    public static void Init(string? appId, string? deviceId, string? userIdParam, int serverId, int serverType, int DomainType)
    {
        CommonDataSDKLog.Log(TAG, $"initCommonDataSDK , appid {appId},deviceId {deviceId},userId {userIdParam},serverId {serverId},serverType {serverType}");
        if (isInit)
        {
            if (appId != AppId || userIdParam != UserId)
                CommonDataSDKLog.Error(TAG, "please first destroy!");
            return;
        }

        if (string.IsNullOrEmpty(appId))
        {
            CommonDataSDKLog.Error(TAG, "init commonDataSDK appId is null!");
            return;
        }

        if (string.IsNullOrEmpty(userIdParam))
        {
            CommonDataSDKLog.Error(TAG, "init commonDataSDK userIdParam is null!");
            return;
        }

        isInit = true;
        AppId = appId;
        DeviceId = deviceId;
        UserId = userIdParam;
        ServerId = serverId;
        ServerType = serverType;
        CommonDataSDK.DomainType = DomainType;
        ConfigManager.StartOver();
        CommonDataDBManager.Instance.Init();
    }

    /// <summary>
    /// Loads the remote configuration, once per <see cref="Init"/>: later calls get the same configuration, but after a failure they try again.
    /// Callbacks run on the main thread and never after <see cref="Destroy"/>.
    /// </summary>
    /// <param name="onLoadedFromServer">Invoked on success.</param>
    /// <param name="onLoadFromLocal">Gets the saved configuration, or null, before the request is sent. Only a call that starts a request invokes it.</param>
    /// <param name="onLoadedFromServerWithStr">Gets the configuration as JSON on success.</param>
    /// <param name="onLoadWithError">Invoked on failure. The saved configuration stays in effect.</param>
    /// <param name="areaType">Ignored.</param>
    public static void InitConfig(Action? onLoadedFromServer, Action<string?>? onLoadFromLocal, Action<string?>? onLoadedFromServerWithStr,
        Action? onLoadWithError, int areaType)
    {
        if (!isInit)
            CommonDataSDKLog.Error(TAG, "please first init!");
        ConfigManager.Instance.GetConfig(onLoadedFromServer, onLoadFromLocal, onLoadedFromServerWithStr, onLoadWithError, areaType);
    }

    /// <summary>
    /// Ends everything of the current user: requests are abandoned, callbacks dropped, all managers destroyed and the user store closed.
    /// The identity stays readable until the next <see cref="Init"/>.
    /// </summary>
    public static void Destroy()
    {
        if (!isInit)
            return;
        isInit = false;
        ConfigManager.Instance.Destroy();
        Managers.DestroyAll();
    }

    /// <summary>The highest version of each SDK among the built-in "sdk_version" assets.</summary>
    public static SdkVersion GetSDKVersion()
    {
        SdkVersion highest = DataObject.Create<SdkVersion>();
        foreach (SdkVersion asset in BuiltIn.LoadAll<SdkVersion>("sdk_version"))
        {
            highest.commonSdkVersion = Math.Max(highest.commonSdkVersion, asset.commonSdkVersion);
            highest.chatSdkVersion = Math.Max(highest.chatSdkVersion, asset.chatSdkVersion);
            highest.mailSdkVersion = Math.Max(highest.mailSdkVersion, asset.mailSdkVersion);
            highest.commStageSDkVersion = Math.Max(highest.commStageSDkVersion, asset.commStageSDkVersion);
            highest.netSDKVersion = Math.Max(highest.netSDKVersion, asset.netSDKVersion);
            highest.pictureuploadVersion = Math.Max(highest.pictureuploadVersion, asset.pictureuploadVersion);
            highest.friendSDKVersion = Math.Max(highest.friendSDKVersion, asset.friendSDKVersion);
        }

        return highest;
    }

    public static string GetDefaultHttpDomain(int doMainType, int serverType) => IsKnown(nameof(GetDefaultHttpDomain), doMainType, serverType)
        ? ServiceHosts.Service(doMainType, serverType)
        : ServiceHosts.Development;

    public static string GetDefaultWebSocketUrl(int doMainType, int serverType)
    {
        string origin = IsKnown(nameof(GetDefaultWebSocketUrl), doMainType, serverType)
            ? ServiceHosts.Service(doMainType, serverType)
            : ServiceHosts.Development;
        // Turns "http" into "ws" and "https" into "wss".
        return "ws" + origin["http".Length..] + "/v2/gateway/ws";
    }

    public static string GetDefaultCDNUrl(int doMainType, int serverType) =>
        IsKnown(nameof(GetDefaultCDNUrl), doMainType, serverType) && doMainType == 1 && serverType > 0
            ? ServiceHosts.SecondContent
            : ServiceHosts.FirstContent;

    // The section getters return raw JSON, or an empty string until a configuration has been loaded.
    public static string? GetChatConfigJson() => ConfigManager.Instance.GetChatConfigJson();

    public static string? GetMailGlobalConfig() => ConfigManager.Instance.GetMailGlobalConfig();

    public static string? GetCommunityConfigJson() => ConfigManager.Instance.GetCommunityConfigJson();

    /// <summary>The "net" section as raw JSON; null until a configuration has been loaded.</summary>
    public static string? GetNetconfig() => ConfigManager.Instance.GetNetConfigJson();

    public static string? GetCommdataConfigJson() => ConfigManager.Instance.GetCommDataConfigJson();

    /// <summary>The parsed "commondata" section; null until a configuration has been loaded.</summary>
    public static CommDataConfig? GetCommonGlobalConfig() => ConfigManager.Instance.GetCommonGlobalConfig();

    public static string? GetPictureloadConfig() => ConfigManager.Instance.GetPictureloadConfig();

    public static string? GetFriendConfig() => ConfigManager.Instance.GetFriendConfig();

    public static string? GetUserInfoJson() => ConfigManager.Instance.GetUserInfoJson();

    /// <summary>The whole configuration as raw JSON.</summary>
    public static string? GetSourceString() => ConfigManager.Instance.GetSourceString();

    private static bool IsKnown(string operation, int domainType, int serverType)
    {
        if (domainType is not (0 or 1))
            CommonDataSDKLog.Error(TAG, $"{operation} doMainType not found! doMainType = {domainType}");
        else if (serverType is not (>= 0 and <= 3))
            CommonDataSDKLog.Error(TAG, $"{operation} serverType not found! serverType = {serverType}");
        else
            return true;
        return false;
    }

    private static void Reset()
    {
        Destroy();
        AppId = DeviceId = UserId = null;
        ServerId = ServerType = DomainType = 0;
    }
}
