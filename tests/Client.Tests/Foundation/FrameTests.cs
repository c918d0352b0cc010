using Engine.Hosting;
using Engine.Scene;
using QUON.Common;
using QUON.Common.ClientEvent;

namespace Client.Tests.Foundation;

public sealed class FrameTests
{
    private static int called;

    [Fact]
    public void A_busy_frame_allocates_nothing()
    {
        using var host = new HeadlessHost();
        called = 0;
        new SceneObject("driver").Add<Driver>();
        for (int i = 0; i < 50; i++)
            MgrBase.s_UpdateMgrList.Add(new Manager());
        for (int i = 0; i < 1000; i++)
            new Endless().AutoStart();
        for (int i = 0; i < 200; i++)
            Timer.New(static () => called++, 0.01f, -1)!.Start();
        for (int i = 0; i < 100; i++)
            ClientEventManager.Instance.RegisterEvent(i, static _ => called++);
        host.Step();
        Assert.Equal(50 + 1000 + 200 + 100, called);
        Assert.Equal(0, Allocations.Of(() => host.Step(), times: 100));
    }

    private sealed class Driver : StageBehaviour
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
        public override void OnUpdate(float deltaTime) => called++;
    }

    private sealed class Endless : GameAsyncOperation
    {
        protected override void OnStart() { }

        protected override void OnUpdate() => called++;

        protected override void OnAbort() { }
    }
}
