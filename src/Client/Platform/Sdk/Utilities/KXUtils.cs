using Engine.Application;

namespace KXSDK.Common;

/// <summary>Unix timestamps in milliseconds.</summary>
public static class KXUtils
{
    public static long GetTimeStampNow() => (Time.UtcNow - DateTime.UnixEpoch).Ticks / TimeSpan.TicksPerMillisecond;

    /// <summary>Despite the name, returns the device's time; it isn't synchronised with a server.</summary>
    public static long GetServerTimeStampNow() => GetTimeStampNow();
}
