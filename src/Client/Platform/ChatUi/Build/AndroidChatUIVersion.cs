namespace Plugins.ORVKChatSDKV2;

/// <summary>The version of the native chat SDK that Android builds depend on.</summary>
public static class AndroidChatUIVersion
{
    public const string AndroidChatUISDKVersion = "2.2.11";
    public const string packageName = "com.pluv.android.platform:ChatUISDK:";

    /// <summary>The dependency line for the Android build script.</summary>
    public static string GetGradleImportStr => $"    implementation \"{packageName}{AndroidChatUISDKVersion}\"";
}
