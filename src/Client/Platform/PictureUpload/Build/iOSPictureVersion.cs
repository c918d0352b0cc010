using Engine.Application;

namespace Plugins.ORVKPictureSDK;

/// <summary>The native picture SDK that an iOS build takes in.</summary>
public static class iOSPictureVersion
{
    public const string iOSPictureSDKVersion = "2.1.19";
    public const string packageName = "PLUVNativePhoto";

    /// <summary>The address of its source repository.</summary>
    public static string PLUVNativePictureSource => Settings.Text("PictureUpload.IosSource");
}
