using System.Globalization;
using Engine.Application;

namespace Plugins.ORVKCommonDataSDK;

/// <summary>The body of the configuration request. Fields are serialized in declaration order.</summary>
[Serializable]
public sealed class ConfigRequestParam
{
    public string? appId;
    public string? userId;
    public int serverId;
    public AppInfo appInfo;
    public DeviceInfo deviceInfo;
    public NetSdkData netSdkData = new();
    public ChatSdkData chatSdkData = new();
    public MailSdkData mailSdkData = new();
    public CommunitySdkData communitySdkData = new();
    public CommondataSdkData commondataSdkData = new();
    public PictureuploadSdkData pictureuploadSdkData = new();
    public FriendSDKData friendSdkData = new();
    public string[] modules = ["chat", "net", "mail", "community", "commondata", "pictureupload", "friend"];

    public ConfigRequestParam(string? appId, string? deviceId, string? userId, int serverId)
    {
        this.appId = appId;
        this.userId = userId;
        this.serverId = serverId;
        string platform = App.Platform == Platform.Windows ? "Windows" : "other";
        appInfo = new AppInfo
        {
            appId = appId,
            appName = App.ProductName,
            appPackageName = App.Installer,
            appVersion = App.Version,
            platform = platform,
            channel = GetAppInfoChannel(),
        };
        deviceInfo = new DeviceInfo
        {
            deviceId = deviceId,
            deviceName = "windows " + Uri.EscapeDataString(Device.Name),
            deviceType = platform,
            systemArea = RegionInfo.CurrentRegion.EnglishName,
            systemLang = CultureInfo.CurrentCulture.EnglishName,
            systemVersion = Device.SystemText,
        };

        SdkVersion versions = CommonDataSDK.GetSDKVersion();
        netSdkData.stageVersion = versions.netSDKVersion;
        chatSdkData.stageVersion = versions.chatSdkVersion;
        mailSdkData.stageVersion = versions.mailSdkVersion;
        communitySdkData.stageVersion = versions.commStageSDkVersion;
        commondataSdkData.stageVersion = versions.commonSdkVersion;
        pictureuploadSdkData.stageVersion = versions.pictureuploadVersion;
        friendSdkData.stageVersion = versions.friendSDKVersion;
    }

    public static string GetAppInfoChannel() => "";
}

[Serializable]
public sealed class AppInfo
{
    public string? appId;
    public string? appName;
    public string? appPackageName;
    public string? appVersion;
    public int buildVersion;
    public string? platform;
    public string? channel;
}

[Serializable]
public sealed class DeviceInfo
{
    public string? deviceId;
    public string? deviceName;
    public string? deviceType;
    public string? systemArea;
    public string? systemLang;
    public string? systemVersion;
}

[Serializable]
public sealed class NetSdkData
{
    public long androidVersion;
    public long iOSVersion;
    public long stageVersion;
}

[Serializable]
public sealed class ChatSdkData
{
    public long androidVersion;
    public long iOSVersion;
    public long stageVersion;
}

[Serializable]
public sealed class MailSdkData
{
    public long androidVersion;
    public long iOSVersion;
    public long stageVersion;
}

[Serializable]
public sealed class CommunitySdkData
{
    public long androidVersion;
    public long iOSVersion;
    public long stageVersion;
}

[Serializable]
public sealed class CommondataSdkData
{
    public long androidVersion;
    public long iOSVersion;
    public long stageVersion;
}

[Serializable]
public sealed class PictureuploadSdkData
{
    public long androidVersion;
    public long iOSVersion;
    public long stageVersion;
}

[Serializable]
public sealed class FriendSDKData
{
    public long androidVersion;
    public long iOSVersion;
    public long stageVersion;
}
