using Engine.Application;
using Engine.Native;

namespace Plugins.ORVKChatSDKV2;

/// <summary>The bridge between the game and the native chat SDK. Each call takes a method name and JSON, and returns a string.</summary>
public class ORVKChatSDKV2API
{
    private const string Manager = "com.pluv.platform.chat.data.manager.ChatSDKManager";

    private static ORVKChatSDKV2API? instance;

    /// <summary>The game's handler for calls from the native SDK.</summary>
    public static ORVKChatSDKCallGameAPI? orvkChatGameApi;

    static ORVKChatSDKV2API() => App.Ended += static () =>
    {
        instance = null;
        orvkChatGameApi = null;
    };

    public static ORVKChatSDKV2API Instance => instance ??= new ORVKChatSDKV2API();

    public void registerSDKCallGameInstance(ORVKChatSDKCallGameAPI? instance)
    {
        orvkChatGameApi = instance;
        NativeSide.Class(Manager).Call("registerSDKCallGameInstance", new AndroidJavaProxyImpl());
    }

    /// <summary>Calls the native SDK synchronously and returns its result. "getSDKVersion" and "getSDKSHA" are handled in managed code.</summary>
    public string? gameCallSdk(string methodName, string? paramJson) => methodName switch
    {
        "getSDKVersion" => $$"""{"sdkVersion":"{{GetVersion()}}"}""",
        "getSDKSHA" => $$"""{"SHA":"{{GetShaCode()}}"}""",
        _ => NativeSide.Class(Manager).Call<string?>("gameCallSdk", NativeSide.Activity, methodName, paramJson),
    };

    /// <summary>Forwards a call from the native SDK to the game's handler. Returns "{}" if there is no handler or its result is empty.</summary>
    public string sdkCallGameAPI(string methodName, string jsonParam)
    {
        string? answer = orvkChatGameApi?.sdkCallGameAPI(methodName, jsonParam);
        return string.IsNullOrEmpty(answer) ? "{}" : answer;
    }

    public string GetVersion() => ORVKConstant.VERSION;

    public string GetShaCode() => ORVKConstant.SHA_CODE;
}
