using Engine.Application;

namespace KXSDK.Common;

/// <summary>Times in milliseconds since 1970.</summary>
public static class KXUtils
{
    public static long GetTimeStampNow() => (Time.UtcNow - DateTime.UnixEpoch).Ticks / TimeSpan.TicksPerMillisecond;

    /// <summary>The device's time: no server corrects it.</summary>
    public static long GetServerTimeStampNow() => GetTimeStampNow();
}
