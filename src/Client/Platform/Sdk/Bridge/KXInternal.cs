using System.Reflection;
using Engine.Application;
using Engine.Scene;
using KXSDK.Account;
using KXSDK.Common;
using KXSDK.Extend.StageCrash;
using KXSDK.Internal.Platform;

namespace KXSDK.Internal;

/// <summary>The SDK's shared state: the native bridge, the current user, and one handler per callback type.</summary>
public static class KXInternal
{
    /// <summary>The name of the scene object that receives the native side's callbacks.</summary>
    public const string KXSDKCallback = "KXSDKCallback";

    static KXInternal() => App.Ended += Reset;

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

    /// <summary>The native bridge; null until <see cref="QuonSDK.Instance"/> is first used.</summary>
    public static IPlatform Platform { get; set; } = null!;

    /// <summary>The bridge for ads and subscriptions; null on platforms without them.</summary>
    public static IExtendPlatform? ExtendPlatform { get; set; }

    /// <summary>The logged-in user, or null.</summary>
    public static KXUser? CurrentUser { get; set; }

    /// <summary>Creates the native bridge and the scene object that receives its callbacks, unless they already exist.</summary>
    public static void InstantiationPlatform()
    {
        if (Platform is not null)
            return;
        IPlatform bridge = new AndroidPlatform();
        var receiver = new SceneObject(KXSDKCallback);
        receiver.Add<KXSDKCallback>();
        bridge.SetSceneObjectName(receiver.Name);
        // Last: after a failure, such as a call from another thread, the next use starts over.
        Platform = bridge;
    }

    /// <summary>Implements <see cref="QuonSDK.Init"/>.</summary>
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

    private static void Reset()
    {
        foreach (PropertyInfo slot in typeof(KXInternal).GetProperties())
            slot.SetValue(null, null);
    }
}
