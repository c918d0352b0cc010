using System.Diagnostics;
using BenchmarkDotNet.Attributes;
using Engine.Hosting;
using varn;

namespace Bench;

/// <summary>
/// The background download of 20,000 bundles from a server that doesn't answer. The figure that matters is the longest frame, which the cleanup prints.
/// </summary>
public class DownloadRetryBench
{
    private const int Bundles = 20_000;

    private readonly List<double> longestFrames = [];
    private InstalledClient client = null!;

    [GlobalSetup]
    public void Start()
    {
        client = new InstalledClient([("Main/Assets/BrennAssets/BinaryData/a.txt", [1])]);
        InstalledClient.AddMissingBundles(Bundles);
        ResourceCore.GetInstance().StartMiniUpdate();
    }

    [GlobalCleanup]
    public void End()
    {
        Console.WriteLine($"// Longest frame of an attempt: median {longestFrames.Order().ElementAt(longestFrames.Count / 2):F2} ms, worst {longestFrames.Max():F2} ms");
        client.Dispose();
    }

    /// <summary>The start of the download, until the first file is requested.</summary>
    [Benchmark]
    public void FirstAttempt()
    {
        ResourceCore core = ResourceCore.GetInstance();
        core.ClearDownload();
        double longest = 0;
        long start = Stopwatch.GetTimestamp();
        core.StartMiniUpdate();
        do
        {
            client.Host.Step();
            longest = Math.Max(longest, Stopwatch.GetElapsedTime(start).TotalMilliseconds);
            start = Stopwatch.GetTimestamp();
        }
        while (core.DownloaderMgr is not { IsLoading: true });
        longestFrames.Add(longest);
    }

    /// <summary>A failed attempt and the pause after it.</summary>
    [Benchmark]
    public void FailedAttempt()
    {
        HeadlessHost host = client.Host;
        double longest = 0;
        bool hasFailed = false;
        // Until the queue has been filled again after the next failure.
        while (!hasFailed || ResourceCore.GetInstance().IsRetryPending)
        {
            hasFailed |= ResourceCore.GetInstance().IsRetryPending;
            long start = Stopwatch.GetTimestamp();
            host.Step();
            longest = Math.Max(longest, Stopwatch.GetElapsedTime(start).TotalMilliseconds);
        }

        longestFrames.Add(longest);
    }
}
