/*
 * Compares two ways of fetching the same file from a local server. Setup puts the file into the
 * server's memory, and both benchmarks write to the same path, so each run replaces the previous
 * result.
 */
using BenchmarkDotNet.Attributes;
using Engine.Application;
using Engine.Hosting;
using QUON.Downloader;
using Services;
using Services.Files;

namespace Bench;

/// <summary>Downloads 200 MB from loopback to disk with a plain HttpClient and with one unthrottled download worker.</summary>
public class DownloadBench
{
    private const int Size = 200_000_000;

    private readonly HttpClient bare = new();
    private LocalServices services = null!;
    private HeadlessHost host = null!;
    private string url = "", path = "";

    [GlobalSetup]
    public void Start()
    {
        services = LocalServices.Start();
        services.Files.Files["large"] = new byte[Size];
        url = services.Address + FileService.PathOf("large");
        host = new HeadlessHost();
        path = Folders.Persistent + "/large";
    }

    [GlobalCleanup]
    public void End()
    {
        host.Dispose();
        bare.Dispose();
        services.Dispose();
    }

    /// <summary>
    /// Task.Run keeps the awaits off the calling thread's synchronization context, since Wait
    /// blocks that thread.
    /// </summary>
    [Benchmark(Baseline = true)]
    public void BareCopy() => Task.Run(async () =>
    {
        await using FileStream file = File.Create(path);
        await using Stream body = await bare.GetStreamAsync(url);
        await body.CopyToAsync(file);
    }).Wait();

    [Benchmark]
    public void Worker()
    {
        using var worker = new Downloader();
        // Resuming is off because a complete file from an earlier run may already be at this path.
        worker.Download(new DownloaderTaskData(url, Size, path, "large", resume: false));
        while (worker.state != Downloader.DownloadState.Success)
        {
            worker.Update();
            Thread.Sleep(1);
        }
    }
}
