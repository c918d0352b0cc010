namespace Tests.Shared;

internal static class Allocations
{
    /// <summary>The bytes that this thread allocates in <paramref name="times"/> runs of the action, after a warm-up.</summary>
    public static long Of(Action action, int times = 1, int warmUp = 100)
    {
        for (int i = 0; i < warmUp; i++)
            action();
        // The runtime itself allocates now and then, when it recompiles a method or refills a cache: only what comes again counts.
        long bytes = Measure(action, times);
        return bytes == 0 ? 0 : Math.Min(bytes, Measure(action, times));
    }

    private static long Measure(Action action, int times)
    {
        long before = GC.GetAllocatedBytesForCurrentThread();
        for (int i = 0; i < times; i++)
            action();
        return GC.GetAllocatedBytesForCurrentThread() - before;
    }
}
