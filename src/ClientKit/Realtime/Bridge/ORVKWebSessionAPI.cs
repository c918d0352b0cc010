using Engine.Application;
using Engine.Native;
using Plugins.ORVKStageWebSocketSDK;

namespace Plugins.ORVKWebSessionSDK;

/// <summary>Calls between the game and the native foundation SDK: a method name and JSON in, a text out.</summary>
public class ORVKWebSessionAPI
{
    public const string MailSDKVersionPath = "ORVKMailSDK/ORVKMailSdkVersion/MailSDK_version.txt";

    private const string Manager = "com.pluv.platform.foudation.manager.FoundationSDKManager";

    private static ORVKWebSessionAPI? instance;

    /// <summary>Who answers the native side.</summary>
    public static ORVKWebSessionSdkCallGameAPI? orvkChatGameApi;

    static ORVKWebSessionAPI() => App.Ended += static () =>
    {
        instance = null;
        orvkChatGameApi = null;
    };

    public static ORVKWebSessionAPI Instance => instance ??= new ORVKWebSessionAPI();

    public void registerSDKCallGameInstance(ORVKWebSessionSdkCallGameAPI instance)
    {
        ORVKWebsocketSDKLog.Log("registerSDKCallGameInstance");
        orvkChatGameApi = instance;
        NativeSide.Class(Manager).Call("registerSDKCallGameInstance", new AndroidJavaProxyImpl());
    }

    public string? gameCallSdk(string methodName, string paramJson)
    {
        ORVKWebsocketSDKLog.Log($"gameCallSdk-- methodName: {methodName}--jsonParam:{Secrets.Mask(paramJson)}");
        return NativeSide.Class(Manager).Call<string?>("gameCallSdk", NativeSide.Activity, methodName, paramJson);
    }

    /// <summary>The native side's way in.</summary>
    public string sdkCallGameAPI(string methodName, string jsonParam)
    {
        ORVKWebsocketSDKLog.Log($"sdkCallGameAPI-- methodName: {methodName}--jsonParam:{Secrets.Mask(jsonParam)}");
        string? answer = orvkChatGameApi?.sdkCallGameAPI(methodName, jsonParam);
        return string.IsNullOrEmpty(answer) ? "{}" : answer;
    }
}
