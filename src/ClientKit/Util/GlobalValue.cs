/*
 * Exposes the package name of UtilSDKV2Log under a second name.
 */
namespace Plugins.OrvkUtilSDK;

public static class GlobalValue
{
    public static readonly string UTILSDK_PACKAGE_NAME = UtilSDKV2Log.PACKAGE_NAME;
}
