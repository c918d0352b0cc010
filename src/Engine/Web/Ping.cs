using System.Net.NetworkInformation;
using Engine.Application;

namespace Engine.Web;

/// <summary>Measures the way to a host and back.</summary>
public sealed class Ping
{
    private const int LongestMilliseconds = 10_000;

    private static bool toldMissing;

    private double due = double.PositiveInfinity;
    private int milliseconds = -1;

    private Ping(string address) => Address = address;

    /// <summary>Sends one off.</summary>
    public static Ping Start(string host)
    {
        ArgumentNullException.ThrowIfNull(host);
        var ping = new Ping(host);
        if (Module<PingAnswers>.OrNull?.Answer is { } answer)
            ping.Pretend(answer(host));
        else
            Task.Run(ping.Measure);
        return ping;
    }

    /// <summary>Whether the answer is there, or none will come.</summary>
    public bool IsDone => Clocks.Latest.Real >= Volatile.Read(ref due);

    /// <summary>How long it took, at least 1; -1 on failure.</summary>
    public int Milliseconds => IsDone ? milliseconds : -1;

    /// <summary>The host.</summary>
    public string Address { get; }

    private void Pretend(int answer)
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
            PingReply reply = await ping.SendPingAsync(Address, LongestMilliseconds).ConfigureAwait(false);
            if (reply.Status == IPStatus.Success)
                milliseconds = (int)Math.Max(1, reply.RoundtripTime);
        }
        catch (PlatformNotSupportedException e)
        {
            // Once: programs ping all the time.
            if (!Interlocked.Exchange(ref toldMissing, true))
                Log.Warning($"No host can be pinged: {e.Message} Install the package iputils-ping.");
        }
        catch (Exception e) when (e is PingException or ArgumentException or InvalidOperationException)
        {
            // An unknown host, or no network: the answer says so.
        }

        Volatile.Write(ref due, double.NegativeInfinity);
    }
}

/// <summary>How long pings take when the host decides, in stepped milliseconds.</summary>
internal sealed class PingAnswers
{
    public Func<string, int>? Answer { get; set; }
}
