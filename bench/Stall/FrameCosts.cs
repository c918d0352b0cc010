using System.Diagnostics;

namespace Bench.Stall;

/// <summary>Measures what each part of a frame takes from the main thread.</summary>
internal sealed class FrameCosts
{
    private readonly List<(string Part, double Ms, long Bytes)> frame = [];
    private readonly Dictionary<string, (double Ms, double LongestMs, long Bytes)> parts = [];
    private readonly List<(double Ms, double WallMs)> frames = new(100_000);
    private readonly double limitMs;
    private readonly Action<string>? printLong;
    private TimeSpan time;
    private long bytes, wallStart;
    private int collections;

    /// <param name="limitMs">Frames that take longer are printed part by part.</param>
    /// <param name="printLong">Null prints none.</param>
    public FrameCosts(double limitMs, Action<string>? printLong) => (this.limitMs, this.printLong) = (limitMs, printLong);

    public IReadOnlyList<(double Ms, double WallMs)> Frames => frames;

    public IEnumerable<(string Part, double Ms, double LongestMs, long Bytes)> Parts =>
        parts.Select(part => (part.Key, part.Value.Ms, part.Value.LongestMs, part.Value.Bytes));

    public void Begin()
    {
        frame.Clear();
        collections = GC.CollectionCount(0);
        wallStart = Stopwatch.GetTimestamp();
        bytes = GC.GetAllocatedBytesForCurrentThread();
        time = ThreadTime.Now;
    }

    /// <summary>Ends a part of the frame.</summary>
    public void End(string part)
    {
        double ms = (ThreadTime.Now - time).TotalMilliseconds;
        long allocated = GC.GetAllocatedBytesForCurrentThread() - bytes;
        frame.Add((part, ms, allocated));
        bytes = GC.GetAllocatedBytesForCurrentThread();
        time = ThreadTime.Now;
    }

    public void EndFrame()
    {
        double total = 0;
        foreach (var (part, ms, allocated) in frame)
        {
            var sum = parts.GetValueOrDefault(part);
            parts[part] = (sum.Ms + ms, Math.Max(sum.LongestMs, ms), sum.Bytes + allocated);
            total += ms;
        }

        frames.Add((total, Stopwatch.GetElapsedTime(wallStart).TotalMilliseconds));
        if (total <= limitMs || printLong == null)
            return;
        string collection = GC.CollectionCount(0) == collections ? "" : $", with a collection of generation {GC.GetGCMemoryInfo(GCKind.Any).Generation}";
        IEnumerable<string> longest = frame.OrderByDescending(part => part.Ms).Take(4).Select(part => $"{part.Part} {part.Ms:F2} ms {part.Bytes:N0} bytes");
        printLong($"frame {frames.Count - 1}: {total:F2} ms{collection}: {string.Join(", ", longest)}");
    }
}
