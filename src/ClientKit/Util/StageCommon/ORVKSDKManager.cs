namespace Plugins.ORVKStageCommonSDK;

/// <summary>Says which release of the stage-common package this is.</summary>
public sealed class ORVKSDKManager
{
    private static ORVKSDKManager? instance;

    public static ORVKSDKManager Instance => instance ??= new();

    public string GetVersion() => ORVKConstant.VERSION;

    public string GetShaCode() => ORVKConstant.SHA_CODE;
}
