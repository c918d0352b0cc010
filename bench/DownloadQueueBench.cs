using BenchmarkDotNet.Attributes;
using Engine.Application;
using Engine.Hosting;
using Engine.Scene;
using Microsoft.Extensions.Time.Testing;
using QUON.Downloader;
using Services;
using Services.Files;

namespace Bench;

/// <summary>The download manager's per-frame cost with 10,000 files queued and one in flight.</summary>
[MemoryDiagnoser]
public class DownloadQueueBench
{
    private LocalServices services = null!;
    private HeadlessHost host = null!;
    private DownloaderManager manager = null!;
    private DownloaderTaskData last = null!;

    [GlobalSetup]
    public void Start()
    {
        // The server never replies, and the frozen clock keeps the request from timing out.
        HttpExchange.Clock = new FakeTimeProvider();
        services = LocalServices.Start();
        services.Files.Traffic.Hold();
        host = new HeadlessHost();
        manager = DownloaderManager.Create(1);
        manager.OnUpdateProgress = static () => { };
        for (int i = 0; i < 10_000; i++)
            last = manager.AddTaskData(services.Address + FileService.PathOf("a"), $"{Folders.Persistent}/{i}", $"{i}", size: 1, hash: null,
                checkHash: false, resume: false, onLoadBack: null, userData: null, putFirst: false);
        manager.Ready();
        manager.Start(new SceneObject("Owner").Add<Idle>());
        host.StepUntil(() => services.Files.Traffic.Calls.Count > 0);
    }

    [GlobalCleanup]
    public void End()
    {
        manager.Dispose();
        host.Dispose();
        services.Dispose();
        HttpExchange.Clock = TimeProvider.System;
    }

    [Benchmark]
    public void Frame() => host.Step();

    [Benchmark]
    public void MoveToHead() => manager.SetFirstDownload(last);

    private sealed class Idle : StageBehaviour;
}
