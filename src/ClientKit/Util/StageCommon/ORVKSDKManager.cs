namespace Plugins.ORVKStageCommonSDK;

/// <summary>Reports the version and commit hash of the stage-common package.</summary>
public sealed class ORVKSDKManager
{
    private static ORVKSDKManager? instance;

    public static ORVKSDKManager Instance => instance ??= new();

    public string GetVersion() => ORVKConstant.VERSION;

    public string GetShaCode() => ORVKConstant.SHA_CODE;
}
