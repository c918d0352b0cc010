using Engine.Application;

namespace Plugins.ORVKChatSDKV2;

/// <summary>Writes down what the chat SDK asks of the game.</summary>
public class OrvkChatSDKCallGameAPIDemo : ORVKChatSDKCallGameAPI
{
    private const string TAG = "OrvkChatSDKCallGameAPIDemo";

    public override string sdkCallGameAPI(string methodName, string jsonParam)
    {
        ORVKSDKLog.Log($"{TAG}-sdkCallGameAPI : methodName-{methodName} , jsonParam-{Secrets.Mask(jsonParam)}");
        return "{}";
    }
}
