namespace Plugins.ORVKPictureSDK;

/// <summary>The game's handler for calls from the picture upload SDK. It may be invoked on a native thread.</summary>
public abstract class ORVKPictureSDKCallGameAPI
{
    public abstract string? sdkCallGameAPI(string methodName, string jsonParam);
}
