using System.Globalization;
using Engine.Application;

namespace ClientKit;

/// <summary>The local Unix time, and the server's time estimated from the last synchronization. Each SDK has its own instance.</summary>
internal sealed class ServerClock
{
    private long serverTime, syncedAt;

    public static long Milliseconds => (Time.UtcNow.Ticks - DateTime.UnixEpoch.Ticks) / TimeSpan.TicksPerMillisecond;

    public static long Seconds => (Time.UtcNow.Ticks - DateTime.UnixEpoch.Ticks) / TimeSpan.TicksPerSecond;

    public long ServerMilliseconds => serverTime == 0 ? Milliseconds : Milliseconds + serverTime - syncedAt;

    public void Synchronize(long serverMilliseconds)
    {
        if (serverMilliseconds < 1)
            return;
        serverTime = serverMilliseconds;
        syncedAt = Milliseconds;
    }

    public static string Utc(long milliseconds) => "UTC " + Text(At(milliseconds));

    public static string Local(long milliseconds) => Text(At(milliseconds).ToLocalTime());

    /// <summary>Adds milliseconds to the start of 1970 in the given kind of time. A time outside the calendar becomes the nearest one.</summary>
    public static DateTime At(long milliseconds, DateTimeKind kind = DateTimeKind.Utc)
    {
        long first = (DateTime.MinValue - DateTime.UnixEpoch).Ticks / TimeSpan.TicksPerMillisecond;
        long last = (DateTime.MaxValue - DateTime.UnixEpoch).Ticks / TimeSpan.TicksPerMillisecond;
        return DateTime.SpecifyKind(DateTime.UnixEpoch, kind).AddTicks(Math.Clamp(milliseconds, first, last) * TimeSpan.TicksPerMillisecond);
    }

    private static string Text(DateTime time) => time.ToString("yyyy-MM-dd HH:mm:ss", CultureInfo.InvariantCulture);
}
