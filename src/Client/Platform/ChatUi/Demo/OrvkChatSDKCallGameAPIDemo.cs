using Engine.Application;

namespace Plugins.ORVKChatSDKV2;

/// <summary>A sample handler that logs each call from the chat SDK and returns "{}".</summary>
public class OrvkChatSDKCallGameAPIDemo : ORVKChatSDKCallGameAPI
{
    private const string TAG = "OrvkChatSDKCallGameAPIDemo";

    public override string sdkCallGameAPI(string methodName, string jsonParam)
    {
        ORVKSDKLog.Log($"{TAG}-sdkCallGameAPI : methodName-{methodName} , jsonParam-{Secrets.Mask(jsonParam)}");
        return "{}";
    }
}
