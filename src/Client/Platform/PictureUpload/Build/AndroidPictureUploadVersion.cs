namespace Plugins.ORVKPictureSDK;

/// <summary>The native picture SDK that an Android build takes in.</summary>
public static class AndroidPictureUploadVersion
{
    public const string AndroidPictureSDKVersion = "2.2.7";
    public const string packageName = "com.pluv.android.platform:PictureUpload:";

    /// <summary>The line of the build file.</summary>
    public static string GetGradleImportStr => $"    implementation \"{packageName}{AndroidPictureSDKVersion}\"";
}
