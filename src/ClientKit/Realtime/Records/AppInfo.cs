namespace Plugins.ORVKStageWebSocketSDK;

/// <summary>The app's identity and version in the JSON protocol.</summary>
[Serializable]
public class AppInfo
{
    public string? appId;
    public string? appName;
    public string? packageName;
    public string? appVersion;
    public long buildVersion;

    public override string ToString() =>
        $"appId: {appId}, appName: {appName}, packageName: {packageName}, appVersion: {appVersion}, buildVersion: {buildVersion}";
}
