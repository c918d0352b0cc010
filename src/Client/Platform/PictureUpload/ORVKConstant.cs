using Engine.Application;

namespace Plugins.ORVKPictureSDK;

/// <summary>The picture upload SDK's version and build id.</summary>
public static class ORVKConstant
{
    public const string VERSION = "v2.2.9";

    /// <summary>The SDK's build id, 40 hex digits, from the "PictureUpload.Build" setting.</summary>
    public static string SHA_CODE => Settings.Text("PictureUpload.Build", new string('0', 40));
}
