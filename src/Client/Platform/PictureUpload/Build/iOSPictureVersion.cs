using Engine.Application;

namespace Plugins.ORVKPictureSDK;

/// <summary>The version of the native picture upload SDK that iOS builds depend on.</summary>
public static class iOSPictureVersion
{
    public const string iOSPictureSDKVersion = "2.1.19";
    public const string packageName = "PLUVNativePhoto";

    /// <summary>The URL of the SDK's source repository, from the settings.</summary>
    public static string PLUVNativePictureSource => Settings.Text("PictureUpload.IosSource");
}
