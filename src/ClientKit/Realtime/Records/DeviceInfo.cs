namespace Plugins.ORVKStageWebSocketSDK;

/// <summary>The device's identity, locale and OS version in the JSON protocol.</summary>
[Serializable]
public class DeviceInfo
{
    public string? deviceId;
    public string? deviceName;
    public string? deviceType;
    public string? systemArea;
    public string? systemLang;
    public string? systemVersion;

    public override string ToString() =>
        $"deviceId: {deviceId}, deviceName: {deviceName}, deviceType: {deviceType}, " +
        $"systemArea: {systemArea}, systemLang: {systemLang}, systemVersion: {systemVersion}";
}
