using System.Net.NetworkInformation;
using Engine.Application;
using Engine.Native;

namespace Desktop.Native;

/// <summary>Invokes a listener on a thread-pool thread when the network type changes.</summary>
internal sealed class NetworkWatcher : IDisposable
{
    // The OS reports one change as several events, and the engine polls reachability only once per second.
    private const float SettlingSeconds = 1.5f;

    private readonly NativeProxy listener;
    private readonly CancellationTokenSource ended = new();
    private int type = Machine.NetworkType;

    public NetworkWatcher(NativeProxy listener)
    {
        this.listener = listener;
        NetworkChange.NetworkAddressChanged += Changed;
    }

    public void Dispose()
    {
        NetworkChange.NetworkAddressChanged -= Changed;
        ended.Cancel();
    }

    /// <summary>Waits for the network to settle, then invokes the listener if the type has changed.</summary>
    internal async Task CheckAfterSettling()
    {
        await Await.MainThread();
        await Await.RealSeconds(SettlingSeconds, ended.Token);
        if (type == Machine.NetworkType)
            return;
        int changed = Machine.NetworkType;
        type = changed;
        await Task.Run(() => listener.Invoke<object>("onNetTypeChange", changed));
    }

    private void Changed(object? sender, EventArgs e) => CheckAfterSettling().Forget();
}
