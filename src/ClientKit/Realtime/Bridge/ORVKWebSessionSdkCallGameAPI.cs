namespace Plugins.ORVKWebSessionSDK;

/// <summary>The game's answers to the native foundation SDK. Called on the SDK's thread.</summary>
public abstract class ORVKWebSessionSdkCallGameAPI
{
    public abstract string? sdkCallGameAPI(string methodName, string jsonParam);
}
