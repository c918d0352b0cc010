using System.Runtime.CompilerServices;
using Bench.Stall;
using Engine.Hosting;
using Services;

namespace Bench;

/// <summary>
/// Steps the client through everything that goes on in a game together, and reports the longest frames. Other processes don't disturb the main thread's CPU
/// time and the bytes; the wall clock only counts on a quiet machine.
/// </summary>
internal static class StallBench
{
    private const int WarmUpFrames = 3000;
    private const double GoalMs = 2;

    /// <param name="frames">The number of measured frames.</param>
    /// <param name="only">The names of the parts to run; empty runs all.</param>
    /// <param name="listsLongFrames">Whether to print each frame of more than 2 ms with what took the time.</param>
    public static void Run(int frames, string[] only, bool listsLongFrames)
    {
        using LocalServices services = LocalServices.Start();
        using var client = new InstalledClient(Crowd.Files, values: new Dictionary<string, string> { ["Kit.Host"] = services.Address });
        HeadlessHost host = client.Host;
        (string Name, Func<IGamePart> Start)[] all =
        [
            ("fight", () => new Fight()),
            ("crowd", () => new Crowd()),
            ("mails", () => new Mails(services, host)),
            ("chat", () => new Chat(host)),
            ("download", () => new Download()),
            ("sounds", () => new Sounds(host)),
        ];
        (string Name, IGamePart Part)[] parts =
            [.. all.Where(part => only.Length == 0 || only.Contains(part.Name)).Select(part => (part.Name, part.Start()))];
        try
        {
            Play(host, parts, 0, WarmUpFrames, new FrameCosts(double.MaxValue, null));
            // As a game does behind its loading screen.
            GC.Collect();
            var before = GarbageCosts.Now;
            var costs = new FrameCosts(GoalMs, listsLongFrames ? Console.WriteLine : null);
            Play(host, parts, WarmUpFrames, frames, costs);
            Report(costs, before, GarbageCosts.Now);
            Console.WriteLine($"In all: {string.Join(", ", parts.Select(part => part.Part.Summary))}");
        }
        finally
        {
            foreach (var (_, part) in parts)
                (part as IDisposable)?.Dispose();
        }
    }

    // Optimized at once: the runtime would replace the loop in the middle of a measured frame.
    [MethodImpl(MethodImplOptions.AggressiveOptimization)]
    private static void Play(HeadlessHost host, (string Name, IGamePart Part)[] parts, int first, int count, FrameCosts costs)
    {
        World.PhaseEnded = costs.End;
        for (int i = first; i < first + count; i++)
        {
            costs.Begin();
            foreach (var (name, part) in parts)
            {
                part.Step(i);
                costs.End(name);
            }

            host.Step();
            costs.EndFrame();
            // Gives the other threads the time that they have between two frames of a game.
            Thread.Sleep(1);
        }

        World.PhaseEnded = null;
    }

    private static void Report(FrameCosts costs, GarbageCosts before, GarbageCosts after)
    {
        int frames = costs.Frames.Count;
        Print("CPU time of the main thread", [.. costs.Frames.Select(frame => frame.Ms).Order()]);
        Print("wall clock", [.. costs.Frames.Select(frame => frame.WallMs).Order()]);
        Console.WriteLine($"Bytes a frame: {costs.Parts.Sum(part => part.Bytes) / frames:N0} on the main thread, {(after.Bytes - before.Bytes) / frames:N0} on all threads");
        Console.WriteLine($"Collections: {after.Young - before.Young} of generation 0, {after.Middle - before.Middle} of 1, {after.Old - before.Old} of 2, "
            + $"which paused the main thread for {(after.Paused - before.Paused).TotalMilliseconds / Math.Max(1, after.All - before.All):F2} ms in the mean");
        Console.WriteLine($"{"Part",-14}{"µs a frame",12}{"longest ms",12}{"bytes a frame",15}");
        foreach (var (part, ms, longest, bytes) in costs.Parts.OrderByDescending(part => part.Ms).Where(part => part.LongestMs > 0.1 || part.Bytes > 0))
            Console.WriteLine($"{part,-14}{ms * 1000 / frames,12:F1}{longest,12:F2}{bytes / frames,15:N0}");

        void Print(string clock, double[] sorted) => Console.WriteLine(
            $"{frames:N0} frames by the {clock}: median {sorted[frames / 2]:F2} ms, 99.9th percentile {sorted[(int)(frames * 0.999)]:F2} ms, "
            + $"longest {sorted[^1]:F2} ms, {sorted.Count(ms => ms > GoalMs)} over {GoalMs} ms");
    }

    /// <summary>The garbage collector's counters of this process.</summary>
    private readonly record struct GarbageCosts(long Bytes, int Young, int Middle, int Old, TimeSpan Paused)
    {
        // The runtime counts each collection for the younger generations, too.
        public static GarbageCosts Now => new(GC.GetTotalAllocatedBytes(), GC.CollectionCount(0) - GC.CollectionCount(1),
            GC.CollectionCount(1) - GC.CollectionCount(2), GC.CollectionCount(2), GC.GetTotalPauseDuration());

        public int All => Young + Middle + Old;
    }
}
