using System.Diagnostics;
using System.Runtime.InteropServices;

namespace Bench.Stall;

/// <summary>The CPU time of the calling thread. Unlike the wall clock it leaves out other processes' turns. Where it isn't available, the wall clock.</summary>
internal static partial class ThreadTime
{
    private const int ClockOfThread = 3;

    public static TimeSpan Now
    {
        get
        {
            if (!OperatingSystem.IsLinux())
                return Stopwatch.GetElapsedTime(0);
            _ = clock_gettime(ClockOfThread, out Moment moment);
            return new TimeSpan(moment.Seconds * TimeSpan.TicksPerSecond + moment.Nanoseconds / 100);
        }
    }

    [LibraryImport("libc")]
    private static partial int clock_gettime(int clock, out Moment moment);

    private readonly record struct Moment(nint Seconds, nint Nanoseconds);
}
