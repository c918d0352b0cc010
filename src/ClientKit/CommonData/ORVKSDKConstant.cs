namespace Plugins.ORVKCommonDataSDK;

public static class ORVKSDKConstant
{
    public const string VERSION = "v1.0.167";
    public const string SHA_CODE = "ab1b8d2ab492c28bea6ffc3a28d69be93eb27f51";
}
