namespace Plugins.ORVKChatSDKV2;

/// <summary>The game's answers to the chat SDK. Called on the SDK's thread.</summary>
public abstract class ORVKChatSDKCallGameAPI
{
    public abstract string? sdkCallGameAPI(string methodName, string jsonParam);
}
