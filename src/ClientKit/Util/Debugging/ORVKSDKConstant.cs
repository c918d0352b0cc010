/*
 * Supplies the constants that DebugSDKAPI.GetVersion and DebugSDKAPI.GetShaCode return.
 */
namespace Plugins.ORVKDebugSDK;

public static class ORVKSDKConstant
{
    public const string VERSION = "v1.0.13";
    public const string SHA_CODE = "819a0263e99676abd2f68ec21ac2433f17cf9dd8";
}
