/*
 * Turns a native network event into a call of the callbacks held by NetworkListenerManager. The
 * event is only queued here; MainThreadDispatcher must have been initialised for it to be run.
 */
using Engine.Application;
using Engine.Native;
using Open.Tools.Manager;

namespace Open.Tools.Platform;

/// <summary>Receives network changes on a native thread and forwards them to the main thread.</summary>
public class AndroidNetworkListener : NativeProxy
{
    private static AndroidNetworkListener? current;

    static AndroidNetworkListener() => App.Ended += static () => current = null;

    private AndroidNetworkListener()
        : base("com.open.sdk.tools.utils.NetConnectManager$OnNetTypeListener") { }

    public static AndroidNetworkListener Instance => current ??= new AndroidNetworkListener();

    public void onNetTypeChange(int netType) => MainThreadDispatcher.Enqueue(() =>
    {
        var type = (KXNetWorkType)netType;
        // Unlisted types count as connected: -1 gives false, while 2 and 5 give true.
        NetworkListenerManager.Instance.NetTypeCallback?.Invoke(type is not (KXNetWorkType.None or KXNetWorkType.Unknown), type);
    });
}
