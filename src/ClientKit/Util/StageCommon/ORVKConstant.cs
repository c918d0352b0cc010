namespace Plugins.ORVKStageCommonSDK;

public static class ORVKConstant
{
    public const string VERSION = "v1.2.31";
    public const string SHA_CODE = "bd5188768ee1721018e3d60ce8eb55129820a80e";
}
