using ClientKit;

namespace Plugins.ORVKStageMailSDK;

/// <summary>Times in milliseconds since 1970 UTC: the machine's clock, and a cached clock that the frame timer advances.</summary>
public static class TimeHelper
{
    public static readonly DateTime epoch = DateTime.UnixEpoch;

    // 0 until first read.
    private static long cachedUtc;

    static TimeHelper() => MailShutdown.Register();

    public static long ClientNow() => ServerClock.Milliseconds;

    public static long Now() => ServerClock.Milliseconds;

    public static long ClientNowSeconds() => ServerClock.Seconds;

    /// <summary>The cached clock. It starts from <see cref="ClientNow"/> and stands still between calls of <see cref="UpdateClientNowUTC"/>.</summary>
    public static long ClientNowUTC()
    {
        if (Volatile.Read(ref cachedUtc) == 0)
            Interlocked.CompareExchange(ref cachedUtc, ClientNow(), 0);
        return Volatile.Read(ref cachedUtc);
    }

    public static void SetClientNowUTC(long lUTCtime) => Volatile.Write(ref cachedUtc, lUTCtime);

    /// <summary>Advances the cached clock by the frame time that the local store has accumulated, and resets that accumulator.</summary>
    public static void UpdateClientNowUTC(long lDifftime)
    {
        MailController.getInstance().ClearUTCTimeUpdate();
        SetClientNowUTC(ClientNowUTC() + lDifftime);
    }

    /// <summary>Adds milliseconds to the start of 1970 in the given kind of time and converts the result to UTC.</summary>
    public static DateTime ConvertJavaMiliSecondToUTCDateTime(long javaMS, DateTimeKind kind) =>
        ServerClock.At(javaMS, kind).ToUniversalTime();

    /// <summary>Formats a time as "UTC yyyy-MM-dd HH:mm:ss".</summary>
    public static string GetMailTime(long time) => ServerClock.Utc(time);
}
