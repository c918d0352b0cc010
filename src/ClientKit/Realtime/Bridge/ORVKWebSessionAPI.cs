using Engine.Application;
using Engine.Native;
using Plugins.ORVKStageWebSocketSDK;

namespace Plugins.ORVKWebSessionSDK;

/// <summary>The bridge between the game and the native foundation SDK. Calls in both directions pass a method name and JSON, and return a string.</summary>
public class ORVKWebSessionAPI
{
    public const string MailSDKVersionPath = "ORVKMailSDK/ORVKMailSdkVersion/MailSDK_version.txt";

    private const string Manager = "com.pluv.platform.foudation.manager.FoundationSDKManager";

    private static ORVKWebSessionAPI? instance;

    /// <summary>The game's handler for calls from the native side; null until one is registered.</summary>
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

    /// <summary>Forwards a native call to the game's handler on the caller's thread. Returns "{}" if there is no handler or no result.</summary>
    public string sdkCallGameAPI(string methodName, string jsonParam)
    {
        ORVKWebsocketSDKLog.Log($"sdkCallGameAPI-- methodName: {methodName}--jsonParam:{Secrets.Mask(jsonParam)}");
        string? answer = orvkChatGameApi?.sdkCallGameAPI(methodName, jsonParam);
        return string.IsNullOrEmpty(answer) ? "{}" : answer;
    }
}
