namespace Plugins.ORVKStageMailSDK;

/// <summary>Describes the application. For the game's own use.</summary>
public class AppInfo(string appId, string appName, string packageName, string appVersion, long buildVersion)
{
    public string appId = appId;
    public string appName = appName;
    public string appPackageName = packageName;
    public string appVersion = appVersion;
    public long buildVersion = buildVersion;

    public AppInfo()
        : this("", "", "", "", 0)
    {
    }
}
