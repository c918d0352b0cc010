using Engine.Application;

namespace Plugins.ORVKChatSDKV2;

/// <summary>The version of the native chat SDK that iOS builds depend on.</summary>
public static class iOSChatUIVersion
{
    public const string iOSChatUISDKVersion = "2.1.21";
    public const string packageName = "PLUVNativeChatUI";

    /// <summary>The URL of the SDK's source repository, from the settings.</summary>
    public static string PLUVNativeChatUISource => Settings.Text("ChatUi.IosSource");
}
