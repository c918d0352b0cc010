namespace Plugins.ORVKWebSessionSDK;

/// <summary>Implemented by the game to handle calls from the native foundation SDK. May be called on the SDK's own thread.</summary>
public abstract class ORVKWebSessionSdkCallGameAPI
{
    public abstract string? sdkCallGameAPI(string methodName, string jsonParam);
}
