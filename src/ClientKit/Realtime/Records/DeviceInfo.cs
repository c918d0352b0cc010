namespace Plugins.ORVKStageWebSocketSDK;

/// <summary>Facts of the device.</summary>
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
        $"deviceId: {deviceId}, deviceName: {deviceName}, deviceType: {deviceType}, systemArea: {systemArea}, systemLang: {systemLang}, systemVersion: {systemVersion}";
}
