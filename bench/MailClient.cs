using System.Reflection;
using Engine.Native;
using Plugins.ORVKStageMailSDK;

namespace Bench;

/// <summary>The mail SDK as the player 42, with its console log off, over a link that reports a connection at once.</summary>
internal sealed class MailClient
{
    private readonly Observer observer = (Observer)DispatchProxy.Create<ORVKMailNotificationObserver, Observer>();

    public MailClient()
    {
        NativeSide.Register("com.pluv.platform.foudation.manager.FoundationSDKManager", () => new Link());
        ORVKStageMailSDK.Instance.HandleDebugLogShow(bShow: false);
        Init();
    }

    /// <summary>How many results the game's observer has received. The SDK is ready after two.</summary>
    public int Results => observer.Calls;

    public void Init() => ORVKStageMailSDK.Instance.initMailSDK("quon", "device", 1, 0, 42, "", 0, 0, 0, ORVKLanguage.EN, "", null,
        (ORVKMailNotificationObserver)observer, 0);

    public class Observer : DispatchProxy
    {
        public int Calls { get; private set; }

        protected override object? Invoke(MethodInfo? targetMethod, object?[]? args)
        {
            Calls++;
            return null;
        }
    }

    private sealed class Link
    {
        private NativeProxy? game;

        public void registerSDKCallGameInstance(NativeProxy proxy) => game = proxy;

        public string? gameCallSdk(NativeObject? activity, string methodName, string paramJson) =>
            game!.Invoke<string>("callStringFun", "websocketConnectStatusCallback", """{"code":1}""");
    }
}
