using Engine.Application;

namespace Plugins.ORVKChatSDKV2;

/// <summary>Which chat SDK this is.</summary>
public static class ORVKConstant
{
    public const string VERSION = "v2.2.17";

    /// <summary>The build of the SDK: 40 hexadecimal digits, set by whoever builds it.</summary>
    public static string SHA_CODE => Settings.Text("ChatUi.Build", new string('0', 40));
}
