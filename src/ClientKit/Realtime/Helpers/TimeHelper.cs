using ClientKit;
using Engine.Application;

namespace Plugins.ORVKStageWebSocketSDK;

/// <summary>Unix time helpers, in milliseconds unless named otherwise. Keeps its own server-time offset, separate from the util SDK's.</summary>
public static class TimeHelper
{
    /// <summary>The Unix epoch in <see cref="DateTime"/> ticks.</summary>
    public static readonly long epoch = DateTime.UnixEpoch.Ticks;

    private static ServerClock clock = new();

    static TimeHelper() => App.Ended += static () => clock = new();

    public static long ClientTimeNow() => ServerClock.Milliseconds;

    public static long ClientTimeNowSeconds() => ServerClock.Seconds;

    /// <summary>Sets the current server time. Values below 1 are ignored.</summary>
    public static void SyncServerTime(long serverTime) => clock.Synchronize(serverTime);

    /// <summary>The estimated server time; the client's time until <see cref="SyncServerTime"/> is called.</summary>
    public static long ServerTimeNow() => clock.ServerMilliseconds;

    public static bool Expired(long endTime) => endTime < ServerTimeNow();

    public static string GetVisualTimeUTC(long ms) => ServerClock.Utc(ms);

    public static string GetVisualTimeLocal(long ms) => ServerClock.Local(ms);

    /// <summary>Adds <paramref name="ms"/> to 1970-01-01 00:00 of the given kind and converts the result to UTC.</summary>
    public static DateTime ConvertUnixMiliSecondToUTCDateTime(long ms, DateTimeKind kind) => ServerClock.At(ms, kind).ToUniversalTime();

    /// <summary>Adds <paramref name="ms"/> to 1970-01-01 00:00 of the given kind and converts the result to local time.</summary>
    public static DateTime ConvertUnixMiliSecondToLocalDateTime(long ms, DateTimeKind kind) => ServerClock.At(ms, kind).ToLocalTime();
}
