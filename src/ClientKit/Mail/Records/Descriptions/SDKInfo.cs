namespace Plugins.ORVKStageMailSDK;

/// <summary>The mail SDK's version on each platform.</summary>
public class SDKInfo
{
    public int stageVersion = ORVKBuildConfig.VERSION_CODE;
    public int iOSVersion = 53;
    public int androidVersion = 53;
}
