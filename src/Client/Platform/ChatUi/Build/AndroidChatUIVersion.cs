namespace Plugins.ORVKChatSDKV2;

/// <summary>The native chat SDK that an Android build takes in.</summary>
public static class AndroidChatUIVersion
{
    public const string AndroidChatUISDKVersion = "2.2.11";
    public const string packageName = "com.pluv.android.platform:ChatUISDK:";

    /// <summary>The line of the build file.</summary>
    public static string GetGradleImportStr => $"    implementation \"{packageName}{AndroidChatUISDKVersion}\"";
}
