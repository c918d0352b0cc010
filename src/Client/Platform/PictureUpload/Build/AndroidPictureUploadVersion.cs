namespace Plugins.ORVKPictureSDK;

/// <summary>The version of the native picture upload SDK that Android builds depend on.</summary>
public static class AndroidPictureUploadVersion
{
    public const string AndroidPictureSDKVersion = "2.2.7";
    public const string packageName = "com.pluv.android.platform:PictureUpload:";

    /// <summary>The dependency line for the Android build script.</summary>
    public static string GetGradleImportStr => $"    implementation \"{packageName}{AndroidPictureSDKVersion}\"";
}
