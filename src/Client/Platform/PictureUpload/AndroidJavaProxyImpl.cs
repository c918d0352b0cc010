using Engine.Native;

namespace Plugins.ORVKPictureSDK;

/// <summary>What the native picture SDK holds of the game.</summary>
public class AndroidJavaProxyImpl : NativeProxy
{
    public AndroidJavaProxyImpl()
        : base("com.pluv.platform.picture.comm.StageFunCall") => ORVKStagePlayer.setGameAPI();

    public void callVoidFun(string function, string param) => ORVKPictureSDKAPI.Instance.sdkCallGameAPI(function, param);

    public string? callStringFun(string function, string param) => ORVKPictureSDKAPI.Instance.sdkCallGameAPI(function, param);
}
