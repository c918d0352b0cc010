using System.Net.NetworkInformation;
using Engine.Application;
using Engine.Native;

namespace Desktop.Native;

/// <summary>Tells a listener, on a thread of the pool, when the network has become another.</summary>
internal sealed class NetworkWatch : IDisposable
{
    // The system reports a change in several steps, and the engine asks it once a second.
    private const float SettlingSeconds = 1.5f;

    private readonly NativeProxy listener;
    private readonly CancellationTokenSource ended = new();
    private int type = Machine.NetworkType;

    public NetworkWatch(NativeProxy listener)
    {
        this.listener = listener;
        NetworkChange.NetworkAddressChanged += Changed;
    }

    public void Dispose()
    {
        NetworkChange.NetworkAddressChanged -= Changed;
        ended.Cancel();
    }

    /// <summary>Looks at the network once it has settled.</summary>
    internal async Task Look()
    {
        await Await.MainThread();
        await Await.RealSeconds(SettlingSeconds, ended.Token);
        if (type == Machine.NetworkType)
            return;
        int changed = type = Machine.NetworkType;
        await Task.Run(() => listener.Invoke<object>("onNetTypeChange", changed));
    }

    private void Changed(object? sender, EventArgs e) => Look().Forget();
}
