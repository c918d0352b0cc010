using ClientKit;
using Engine.Application;

namespace Plugins.ORVKStageWebSocketSDK;

/// <summary>Times in milliseconds since 1970 UTC. The server's time here is the realtime service's.</summary>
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

    /// <summary>So many milliseconds after the beginning of 1970 as a clock of that kind showed it, in UTC.</summary>
    public static DateTime ConvertUnixMiliSecondToUTCDateTime(long ms, DateTimeKind kind) => After1970(ms, kind).ToUniversalTime();

    /// <summary>The same in local time.</summary>
    public static DateTime ConvertUnixMiliSecondToLocalDateTime(long ms, DateTimeKind kind) => After1970(ms, kind).ToLocalTime();

    private static DateTime After1970(long ms, DateTimeKind kind) =>
        new DateTime(1970, 1, 1, 0, 0, 0, kind).AddTicks(ms * TimeSpan.TicksPerMillisecond);
}
