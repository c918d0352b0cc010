using BenchmarkDotNet.Attributes;
using Engine.Hosting;
using Engine.Scene;
using QUON.Common;
using QUON.Common.ClientEvent;

namespace Bench;

/// <summary>A busy frame of managers, operations, timers and events, and renting from SimplePool.</summary>
[MemoryDiagnoser]
public class FoundationBench
{
    private HeadlessHost host = null!;

    [GlobalSetup]
    public void Fill()
    {
        host = new HeadlessHost();
        new SceneObject("driver").Add<Driver>();
        for (int i = 0; i < 50; i++)
            MgrBase.s_UpdateMgrList.Add(new Manager());
        for (int i = 0; i < 1000; i++)
            new Endless().AutoStart();
        for (int i = 0; i < 200; i++)
            Timer.New(static () => { }, 0.01f, -1)!.Start();
        for (int i = 0; i < 100; i++)
            ClientEventManager.Instance.RegisterEvent(i, static _ => { });
        host.Step(frames: 3);
    }

    [GlobalCleanup]
    public void End() => host.Dispose();

    /// <summary>50 managers, 1,000 operations, 200 timers that fire and 100 queued events.</summary>
    [Benchmark]
    public void BusyFrame() => host.Step();

    [Benchmark]
    public void RentAndReturnTenThousand()
    {
        for (int i = 0; i < 10_000; i++)
            SimplePool.Recycle(SimplePool.Rent<object>());
    }

    public sealed class Driver : StageBehaviour
    {
        protected override void OnFrame()
        {
            for (int i = 0; i < 100; i++)
                ClientEventManager.Instance.PushEvent(i, false);
            MgrBase.UpdateAll(0);
        }
    }

    private sealed class Manager : MgrBase
    {
        public int Frames;

        public override void OnUpdate(float deltaTime) => Frames++;
    }

    private sealed class Endless : GameAsyncOperation
    {
        public int Steps;

        protected override void OnStart() { }

        protected override void OnUpdate() => Steps++;

        protected override void OnAbort() { }
    }
}
