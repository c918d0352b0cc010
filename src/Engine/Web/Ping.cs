using System.Net.NetworkInformation;
using Engine.Application;

namespace Engine.Web;

/// <summary>Measures the round-trip time to a host with an ICMP echo.</summary>
public sealed class Ping
{
    private const int TimeoutMilliseconds = 10_000;

    private static bool warnedUnsupported;

    private double due = double.PositiveInfinity;
    private int milliseconds = -1;

    private Ping(string address) => Address = address;

    /// <summary>Starts a ping in the background; poll <see cref="IsDone"/> for the result. It times out after 10 seconds.</summary>
    public static Ping Start(string host)
    {
        ArgumentNullException.ThrowIfNull(host);
        var ping = new Ping(host);
        if (Module<PingSimulation>.OrNull?.Answer is { } answer)
            ping.Simulate(answer(host));
        else
            Task.Run(ping.Measure);
        return ping;
    }

    /// <summary>True once the ping has been answered or has failed.</summary>
    public bool IsDone => Clocks.Latest.Real >= Volatile.Read(ref due);

    /// <summary>The round-trip time, at least 1; -1 while pending and after a failure.</summary>
    public int Milliseconds => IsDone ? milliseconds : -1;

    /// <summary>The host name or IP address being pinged.</summary>
    public string Address { get; }

    private void Simulate(int answer)
    {
        milliseconds = answer < 0 ? -1 : Math.Max(1, answer);
        if (answer < int.MaxValue)
            due = answer < 0 ? double.NegativeInfinity : Clocks.Latest.Real + answer / 1000.0;
    }

    private async Task Measure()
    {
        try
        {
            using var ping = new System.Net.NetworkInformation.Ping();
            PingReply reply = await ping.SendPingAsync(Address, TimeoutMilliseconds).ConfigureAwait(false);
            if (reply.Status == IPStatus.Success)
                milliseconds = (int)Math.Max(1, reply.RoundtripTime);
        }
        catch (PlatformNotSupportedException e)
        {
            // Warn only once, since callers ping repeatedly.
            if (!Interlocked.Exchange(ref warnedUnsupported, true))
                Log.Warning($"No host can be pinged: {e.Message} Install the package iputils-ping.");
        }
        catch (Exception e) when (e is PingException or ArgumentException or InvalidOperationException)
        {
            // Unknown host or no network: Milliseconds stays -1, which reports the failure.
        }
        finally
        {
            Volatile.Write(ref due, double.NegativeInfinity);
        }
    }
}

/// <summary>Lets a headless host simulate pings: maps a host name to a round-trip time in milliseconds.</summary>
internal sealed class PingSimulation
{
    public Func<string, int>? Answer { get; set; }
}
