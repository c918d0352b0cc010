using ClientKit;
using Engine.Application;
using Engine.Assets;
using Engine.Scene;

namespace Plugins.ORVKCommonDataSDK;

/// <summary>The entry to the common data of the client kit: who plays, the remote configuration, the addresses of the services.</summary>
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

    /// <summary>Takes the identity and opens the user store. For another application or user, call <see cref="Destroy"/> first.</summary>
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
        CommonDataDBManager.Instance.Init();
    }

    /// <summary>Loads the remote configuration, or answers from the load that was made. The area type has no effect.</summary>
    public static void InitConfig(Action? onLoadedFromServer, Action<string?>? onLoadFromLocal, Action<string?>? onLoadedFromServerWithStr, Action? onLoadWithError, int areaType)
    {
        if (!isInit)
            CommonDataSDKLog.Error(TAG, "please first init!");
        ConfigManager.Instance.GetConfig(onLoadedFromServer, onLoadFromLocal, onLoadedFromServerWithStr, onLoadWithError, areaType);
    }

    /// <summary>Ends the SDK. The identity stays readable until the next <see cref="Init"/>.</summary>
    public static void Destroy()
    {
        if (!isInit)
            return;
        isInit = false;
        ConfigManager.Instance.Destroy();
        Managers.DestroyAll();
    }

    /// <summary>The highest version of each SDK among the version assets of the program.</summary>
    public static SdkVersion GetSDKVersion()
    {
        SdkVersion highest = DataObject.Create<SdkVersion>();
        foreach (SdkVersion one in BuiltIn.LoadAll<SdkVersion>("sdk_version"))
        {
            highest.commonSdkVersion = Math.Max(highest.commonSdkVersion, one.commonSdkVersion);
            highest.chatSdkVersion = Math.Max(highest.chatSdkVersion, one.chatSdkVersion);
            highest.mailSdkVersion = Math.Max(highest.mailSdkVersion, one.mailSdkVersion);
            highest.commStageSDkVersion = Math.Max(highest.commStageSDkVersion, one.commStageSDkVersion);
            highest.netSDKVersion = Math.Max(highest.netSDKVersion, one.netSDKVersion);
            highest.pictureuploadVersion = Math.Max(highest.pictureuploadVersion, one.pictureuploadVersion);
            highest.friendSDKVersion = Math.Max(highest.friendSDKVersion, one.friendSDKVersion);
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
        // "http" becomes "ws", and "https" with it "wss".
        return "ws" + origin["http".Length..] + "/v2/gateway/ws";
    }

    public static string GetDefaultCDNUrl(int doMainType, int serverType) =>
        IsKnown(nameof(GetDefaultCDNUrl), doMainType, serverType) && doMainType == 1 && serverType > 0
            ? ServiceHosts.SecondContent
            : ServiceHosts.FirstContent;

    // The sections of the configuration: raw JSON, empty texts until one was read.
    public static string? GetChatConfigJson() => ConfigManager.Instance.GetChatConfigJson();

    public static string? GetMailGlobalConfig() => ConfigManager.Instance.GetMailGlobalConfig();

    public static string? GetCommunityConfigJson() => ConfigManager.Instance.GetCommunityConfigJson();

    /// <summary>Null until a configuration was read.</summary>
    public static string? GetNetconfig() => ConfigManager.Instance.GetNetConfigJson();

    public static string? GetCommdataConfigJson() => ConfigManager.Instance.GetCommDataConfigJson();

    /// <summary>The "commondata" section as a record; null until one was read.</summary>
    public static CommDataConfig? GetCommonGlobalConfig() => ConfigManager.Instance.GetCommonGlobalConfig();

    public static string? GetPictureloadConfig() => ConfigManager.Instance.GetPictureloadConfig();

    public static string? GetFriendConfig() => ConfigManager.Instance.GetFriendConfig();

    public static string? GetUserInfoJson() => ConfigManager.Instance.GetUserInfoJson();

    /// <summary>The whole configuration.</summary>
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
