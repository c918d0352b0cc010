namespace Plugins.ORVKCommonDataSDK;

public static class CommonDataConstant
{
    public const string COMMONDATASDK_PACKAGE_NAME = "com.pluv.clientshared.orvkcommondatasdk";
}
