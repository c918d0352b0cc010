namespace Plugins.ORVKStageMailSDK;

/// <summary>Build settings of the mail SDK. These versions are unrelated to <see cref="ORVKSDKConstant.VERSION"/>.</summary>
public static class ORVKBuildConfig
{
    public const bool DEBUG = true;
    public const string VERSION_NAME = "1.0.29";
    public const int VERSION_CODE = 10029;
    public const string ANDROID_VERSION_NAME = "1.0.29";
    public const int ANDROID_VERSION_CODE = 10029;
    public const string IOS_VERSION_NAME = "";
    public const int IOS_VERSION_CODE = 1;
}
