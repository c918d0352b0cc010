namespace Client.Tests;

public static class Allocations
{
    /// <summary>The bytes that this thread takes for an action after it has run often enough to be warm.</summary>
    public static long Of(Action action, int times = 1)
    {
        for (int i = 0; i < 100; i++)
            action();
        long before = GC.GetAllocatedBytesForCurrentThread();
        for (int i = 0; i < times; i++)
            action();
        return GC.GetAllocatedBytesForCurrentThread() - before;
    }
}
