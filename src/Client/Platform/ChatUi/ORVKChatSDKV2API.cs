using Engine.Application;
using Engine.Native;

namespace Plugins.ORVKChatSDKV2;

/// <summary>Calls between the game and the native chat SDK: a method name and JSON in, a text out.</summary>
public class ORVKChatSDKV2API
{
    private const string Manager = "com.pluv.platform.chat.data.manager.ChatSDKManager";

    private static ORVKChatSDKV2API? instance;

    /// <summary>Who answers the native side.</summary>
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

    /// <summary>The SDK's version and build are known here, all else the native side answers.</summary>
    public string? gameCallSdk(string methodName, string? paramJson) => methodName switch
    {
        "getSDKVersion" => $$"""{"sdkVersion":"{{GetVersion()}}"}""",
        "getSDKSHA" => $$"""{"SHA":"{{GetShaCode()}}"}""",
        _ => NativeSide.Class(Manager).Call<string?>("gameCallSdk", NativeSide.Activity, methodName, paramJson),
    };

    /// <summary>The native side's way in.</summary>
    public string sdkCallGameAPI(string methodName, string jsonParam)
    {
        string? answer = orvkChatGameApi?.sdkCallGameAPI(methodName, jsonParam);
        return string.IsNullOrEmpty(answer) ? "{}" : answer;
    }

    public string GetVersion() => ORVKConstant.VERSION;

    public string GetShaCode() => ORVKConstant.SHA_CODE;
}
