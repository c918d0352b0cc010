namespace Plugins.ORVKChatSDKV2;

/// <summary>The game's handler for calls from the chat SDK. It may be invoked on a native thread.</summary>
public abstract class ORVKChatSDKCallGameAPI
{
    public abstract string? sdkCallGameAPI(string methodName, string jsonParam);
}
