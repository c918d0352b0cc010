using Engine.Application;

namespace Plugins.ORVKChatSDKV2;

/// <summary>The chat SDK's version and build id.</summary>
public static class ORVKConstant
{
    public const string VERSION = "v2.2.17";

    /// <summary>The SDK's build id, 40 hex digits, from the "ChatUi.Build" setting.</summary>
    public static string SHA_CODE => Settings.Text("ChatUi.Build", new string('0', 40));
}
