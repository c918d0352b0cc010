using Engine.Scene;

namespace Plugins.ORVKCommonDataSDK;

/// <summary>The versions of the client-kit SDKs that the program was built with.</summary>
public sealed class SdkVersion : DataObject
{
    public int commonSdkVersion;
    public int chatSdkVersion;
    public int mailSdkVersion;
    public int commStageSDkVersion;
    public int netSDKVersion;
    public int pictureuploadVersion;
    public int friendSDKVersion;
}
