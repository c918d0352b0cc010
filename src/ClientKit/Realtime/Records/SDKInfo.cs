namespace Plugins.ORVKStageWebSocketSDK;

/// <summary>The SDK's version on each platform.</summary>
[Serializable]
public class SDKInfo
{
    public int iOSVersion;
    public int androidVersion;
    public int stageVersion;

    public override string ToString() => $"iOSVersion: {iOSVersion}, androidVersion: {androidVersion}, stageVersion: {stageVersion}";
}
