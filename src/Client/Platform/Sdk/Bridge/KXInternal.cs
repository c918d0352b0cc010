using System.Reflection;
using Engine.Application;
using Engine.Scene;
using KXSDK.Account;
using KXSDK.Common;
using KXSDK.Extend.StageCrash;
using KXSDK.Internal.Platform;

namespace KXSDK.Internal;

/// <summary>What the parts of the SDK share: the way to the native side, the user, and one handler for each kind of answer.</summary>
public static class KXInternal
{
    /// <summary>The scene object that takes the native side's answers.</summary>
    public const string KXSDKCallback = "KXSDKCallback";

    static KXInternal() => App.Ended += Forget;

    public static Action<KXResult>? InitHandler { get; set; }
    public static Action<AccountHandlerType, KXAccountResult>? AccountHandler { get; set; }
    public static Action<string>? PushDeviceTokenHandler { get; set; }
    public static Action<NotificationData>? RecvNotificationHandler { get; set; }
    public static Action<MsgData>? UnreadMessageHandler { get; set; }
    public static Action<KXResult>? ShareHandler { get; set; }
    public static Action<KXFriendsResult>? FriendsHandler { get; set; }
    public static Action<KXResult>? ExitHandler { get; set; }
    public static Action<string>? DeepLinkHandler { get; set; }
    public static Action<bool>? HeadsetConnectHandler { get; set; }
    public static Action<KXSize>? ScreenChangeHandler { get; set; }
    public static Action<bool>? SilentModeHandler { get; set; }
    public static Action<KXResult>? WebViewHandler { get; set; }
    public static Action<bool>? RequestAuthorizationHandler { get; set; }
    public static Action<bool>? AuthorizedHandler { get; set; }
    public static KXCustomAdCallback? AdCustomHandler { get; set; }
    public static KXAdCallback? AdInterstitialHandler { get; set; }
    public static KXRewardAdCallback? AdRewardHandler { get; set; }
    public static Action<Dictionary<string, object?>?>? SubscribeMessageHandler { get; set; }
    public static Action<string, bool>? RegionCodeHandler { get; set; }
    public static Action<bool>? OpenLauncherPrivacyHandler { get; set; }
    public static Action<KXResult>? SafeVerifyHandler { get; set; }
    public static Action<KXResult>? RedeemCodeHandler { get; set; }
    public static Action<Dictionary<string, object?>?>? AttributesHandler { get; set; }

    /// <summary>There from the first use of <see cref="QuonSDK.Instance"/> on.</summary>
    public static IPlatform Platform { get; set; } = null!;

    /// <summary>Adverts and subscriptions, where a platform has them.</summary>
    public static IExtendPlatform? ExtendPlatform { get; set; }

    /// <summary>Who is signed in.</summary>
    public static KXUser? CurrentUser { get; set; }

    /// <summary>Connects the native side with the object that takes its answers.</summary>
    public static void InstantiationPlatform()
    {
        if (Platform is not null)
            return;
        Platform = new AndroidPlatform();
        var receiver = new SceneObject(KXSDKCallback);
        receiver.Add<KXSDKCallback>();
        Platform.SetSceneObjectName(receiver.Name);
    }

    /// <summary>The inner half of <see cref="QuonSDK.Init"/>.</summary>
    public static void Init(Action<KXResult>? handler)
    {
        InitHandler = result =>
        {
            KXConfig.InitConfig();
            handler?.Invoke(result);
        };
        StageCrashWrapper.RegisterExceptionHandler();
        Log.Info("Stage package version: " + KXVersion.KXSDK);
        Platform.Init();
    }

    public static Dictionary<string, string?> GetSdkPluginVersions() => Platform.GetSDKPluginVersions();

    private static void Forget()
    {
        foreach (PropertyInfo slot in typeof(KXInternal).GetProperties())
            slot.SetValue(null, null);
    }
}
