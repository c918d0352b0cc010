namespace Tests.Shared;

internal static class Allocations
{
    /// <summary>The bytes that this thread allocates in <paramref name="times"/> runs of the action, after <paramref name="warmUp"/> runs that don't count.</summary>
    public static long Of(Action action, int times = 1, int warmUp = 100)
    {
        for (int i = 0; i < warmUp; i++)
            action();
        long before = GC.GetAllocatedBytesForCurrentThread();
        for (int i = 0; i < times; i++)
            action();
        return GC.GetAllocatedBytesForCurrentThread() - before;
    }
}
