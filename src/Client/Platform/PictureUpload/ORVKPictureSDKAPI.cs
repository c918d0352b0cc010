using Engine.Application;
using Engine.Native;

namespace Plugins.ORVKPictureSDK;

/// <summary>Calls between the game and the native picture SDK: a method name and JSON in, a text out.</summary>
public class ORVKPictureSDKAPI
{
    private const string Manager = "com.pluv.platform.picture.PictureSDKManager";

    private static ORVKPictureSDKAPI? instance;

    /// <summary>Who answers the native side.</summary>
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

    /// <summary>The SDK's version and build are known here, all else the native side answers.</summary>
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

    /// <summary>The native side's way in. It gets the game's answer as it is.</summary>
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
