namespace Plugins.ORVKStageMailSDK;

/// <summary>Describes the device. For the game's own use.</summary>
public class DeviceInfo(string deviceId, string deviceName, string systemArea, string systemLang, string systemVersion)
{
    public const string DEVICE_TYPE = "android";

    public string deviceId = deviceId;
    public string deviceName = deviceName;
    public string deviceType = DEVICE_TYPE;
    public string systemArea = systemArea;
    public string systemLang = systemLang;
    public string systemVersion = systemVersion;

    public DeviceInfo()
        : this("", "", "", "", "") => deviceType = "";
}
