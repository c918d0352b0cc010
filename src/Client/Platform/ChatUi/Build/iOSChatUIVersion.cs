using Engine.Application;

namespace Plugins.ORVKChatSDKV2;

/// <summary>The native chat SDK that an iOS build takes in.</summary>
public static class iOSChatUIVersion
{
    public const string iOSChatUISDKVersion = "2.1.21";
    public const string packageName = "PLUVNativeChatUI";

    /// <summary>The address of its source repository.</summary>
    public static string PLUVNativeChatUISource => Settings.Text("ChatUi.IosSource");
}
