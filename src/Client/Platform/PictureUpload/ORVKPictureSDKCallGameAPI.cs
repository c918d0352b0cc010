namespace Plugins.ORVKPictureSDK;

/// <summary>The game's answers to the picture SDK. Called on the SDK's thread.</summary>
public abstract class ORVKPictureSDKCallGameAPI
{
    public abstract string? sdkCallGameAPI(string methodName, string jsonParam);
}
