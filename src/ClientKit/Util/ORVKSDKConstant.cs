/*
 * Holds constants separate from those of the same-named class in Plugins.ORVKDebugSDK.
 */
namespace Plugins.OrvkUtilSDK;

public static class ORVKSDKConstant
{
    public const string VERSION = "v1.0.108";
    public const string SHA_CODE = "f8465c129b95175e4eaf37a99cf4d118e5467317";
}
