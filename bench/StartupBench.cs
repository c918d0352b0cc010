using BenchmarkDotNet.Attributes;
using Engine.Hosting;
using Engine.Scene;
using Engine.Ui;

namespace Bench;

/// <summary>Per-frame costs during start-up: 10,000 timers of which none is due, and progress updates within one percent.</summary>
[MemoryDiagnoser]
public class StartupBench
{
    private HeadlessHost host = null!;
    private LoadingController screen = null!;

    [GlobalSetup]
    public void Fill()
    {
        host = new HeadlessHost();
        TaskTimeManager.OnInit();
        for (int i = 0; i < 10_000; i++)
            TaskTimeManager.DelayTime(static () => { }, 1_000_000);
        screen = new SceneObject("Loading").Add<LoadingController>();
        screen.m_PercentV = new SceneObject("Percent").Add<Label>();
        host.Step();
    }

    [GlobalCleanup]
    public void End() => host.Dispose();

    [Benchmark]
    public void TimersOfAFrame() => host.Step(0);

    [Benchmark]
    public void ThousandValuesWithinAPercent()
    {
        for (int i = 0; i < 1000; i++)
            screen.SetProgressValue(0.5f + i * 0.000009f);
    }
}
