using Engine.Native;

namespace Plugins.ORVKWebSessionSDK;

/// <summary>The proxy through which the native foundation SDK calls the game.</summary>
public class AndroidJavaProxyImpl : NativeProxy
{
    public AndroidJavaProxyImpl()
        : base("com.pluv.platform.foudation.stage.StageFunCall") => ORVKStagePlayer.setGameAPI();

    public void callVoidFun(string function, string param) => ORVKWebSessionAPI.Instance.sdkCallGameAPI(function, param);

    public string callStringFun(string function, string param) => ORVKWebSessionAPI.Instance.sdkCallGameAPI(function, param);
}
