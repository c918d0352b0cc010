using Engine.Application;
using Engine.Native;

namespace Plugins.ORVKPictureSDK;

/// <summary>The bridge between the game and the native picture upload SDK. Each call takes a method name and JSON, and returns a string.</summary>
public class ORVKPictureSDKAPI
{
    private const string Manager = "com.pluv.platform.picture.PictureSDKManager";

    private static ORVKPictureSDKAPI? instance;

    /// <summary>The game's handler for calls from the native SDK.</summary>
    public static ORVKPictureSDKCallGameAPI? OrvkPictureGameAPI;

    static ORVKPictureSDKAPI() => App.Ended += static () =>
    {
        instance = null;
        OrvkPictureGameAPI = null;
    };

    public static ORVKPictureSDKAPI Instance => instance ??= new ORVKPictureSDKAPI();

    public void registerSDKCallGameInstance(ORVKPictureSDKCallGameAPI? instance)
    {
        OrvkPictureGameAPI = instance;
        NativeSide.Class(Manager).Call("registerSDKCallGameInstance", new AndroidJavaProxyImpl());
    }

    /// <summary>Calls the native SDK synchronously and returns its result. "getSDKVersion" and "getSDKSHA" are handled in managed code.</summary>
    public string? gameCallSdk(string methodName, string? paramJson)
    {
        ORVKPictureSDKLog.Log($"gameCallSdk : methodName = {methodName} --- jsonParam = {Secrets.Mask(paramJson)}");
        return methodName switch
        {
            "getSDKVersion" => $$"""{"sdkVersion":"{{GetVersion()}}"}""",
            "getSDKSHA" => $$"""{"SHA":"{{GetShaCode()}}"}""",
            _ => NativeSide.Class(Manager).Call<string?>("gameCallSdk", NativeSide.Activity, methodName, paramJson),
        };
    }

    /// <summary>Forwards a call from the native SDK to the game's handler and returns its result unchanged, or "{}" if there is no handler.</summary>
    public string? sdkCallGameAPI(string methodName, string jsonParam)
    {
        if (OrvkPictureGameAPI is not { } game)
        {
            ORVKPictureSDKLog.Error("sdkCallGameAPI OrvkPictureGameAPI is null!");
            return "{}";
        }

        ORVKPictureSDKLog.Log($"sdk call game : methodName = {methodName} --- jsonParam = {Secrets.Mask(jsonParam)}");
        return game.sdkCallGameAPI(methodName, jsonParam);
    }

    public string GetVersion() => ORVKConstant.VERSION;

    public string GetShaCode() => ORVKConstant.SHA_CODE;
}
