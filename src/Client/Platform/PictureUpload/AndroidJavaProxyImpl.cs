using Engine.Native;

namespace Plugins.ORVKPictureSDK;

/// <summary>The proxy through which the native picture upload SDK calls the game.</summary>
public class AndroidJavaProxyImpl : NativeProxy
{
    public AndroidJavaProxyImpl()
        : base("com.pluv.platform.picture.comm.StageFunCall") => ORVKStagePlayer.setGameAPI();

    public void callVoidFun(string function, string param) => ORVKPictureSDKAPI.Instance.sdkCallGameAPI(function, param);

    public string? callStringFun(string function, string param) => ORVKPictureSDKAPI.Instance.sdkCallGameAPI(function, param);
}
