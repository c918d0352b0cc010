using ClientKit;
using Engine.Application;

namespace Plugins.OrvkUtilSDK;

/// <summary>Times in milliseconds since 1970 UTC.</summary>
public static class TimeHelper
{
    /// <summary>1970 in ticks of 100 nanoseconds.</summary>
    public static readonly long epoch = DateTime.UnixEpoch.Ticks;

    private static ServerClock clock = new();

    static TimeHelper() => App.Ended += static () => clock = new();

    public static long ClientTimeNow() => ServerClock.Milliseconds;

    public static long ClientTimeNowSeconds() => ServerClock.Seconds;

    /// <summary>A server has told its time; values below 1 are ignored.</summary>
    public static void SyncServerTime(long serverTime) => clock.Synchronise(serverTime);

    /// <summary>The server's time, the client's own until a server has told it.</summary>
    public static long ServerTimeNow() => clock.ServerMilliseconds;

    public static bool Expired(long endTime) => endTime < ServerTimeNow();

    public static string GetVisualTimeUTC(long ms) => ServerClock.Utc(ms);

    public static string GetVisualTimeLocal(long ms) => ServerClock.Local(ms);
}
