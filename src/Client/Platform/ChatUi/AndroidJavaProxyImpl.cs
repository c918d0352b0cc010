using Engine.Native;

namespace Plugins.ORVKChatSDKV2;

/// <summary>The proxy through which the native chat SDK calls the game.</summary>
public class AndroidJavaProxyImpl : NativeProxy
{
    public AndroidJavaProxyImpl()
        : base("com.pluv.platform.chat.data.stage.comm.StageFunCall") => ORVKStagePlayer.setGameAPI();

    public void callVoidFun(string function, string param) => ORVKChatSDKV2API.Instance.sdkCallGameAPI(function, param);

    public string callStringFun(string function, string param) => ORVKChatSDKV2API.Instance.sdkCallGameAPI(function, param);
}
