using System.Collections;
using Engine.Application;
using Engine.Hosting;
using Engine.Scene;
using Engine.Tweening;

namespace Engine.Tests.Hosting;

public sealed class HostTests
{
    private readonly List<string> log = [];

    [Fact]
    public void A_frame_runs_its_phases_in_order()
    {
        using var host = new HeadlessHost();
        var worker = new SceneObject("worker").Add<Worker>();
        worker.Log = log;
        Updates.Add(worker);
        worker.StartRoutine(Routine());
        Tween.Value(0f, 1, 0, _ => log.Add("tween"));
        Waits();
        MainThread.Post(() => log.Add("posted"));
        EngineObject.Destroy(worker.SceneObject);
        host.Step();
        Assert.Equal("posted await start frame update tween routine late end removed", string.Join(" ", log));

        async void Waits()
        {
            await Await.NextFrame();
            log.Add("await");
        }

        IEnumerator Routine()
        {
            yield return null;
            log.Add("routine");
            yield return Wait.EndOfFrame;
            log.Add("end");
        }
    }

    [Fact]
    public void Only_one_host_runs_at_a_time_and_disposing_it_raises_Ended()
    {
        SynchronizationContext? before = SynchronizationContext.Current;
        App.Ended += OnEnded;
        using (var host = new HeadlessHost())
        {
            Assert.Throws<InvalidOperationException>(() => new HeadlessHost());
            host.Step();
            Assert.True(MainThread.IsCurrent);
            Assert.Same(MainThread.Context, SynchronizationContext.Current);
            File.WriteAllText(Folders.Persistent + "/a.txt", "");
        }

        Assert.Same(before, SynchronizationContext.Current);
        Assert.False(Directory.Exists(Folders.Persistent));
        Assert.Throws<ArgumentException>(() => new HeadlessHost(new() { Layers = new string[33] }));
        Assert.Throws<InvalidOperationException>(() => new SceneObject("nowhere"));
        Assert.Throws<InvalidOperationException>(() => new Engine.Graphics.Texture(1, 1));
        new HeadlessHost().Dispose();
        App.Ended -= OnEnded;
        Assert.Equal(["ended", "ended"], log);

        void OnEnded() => log.Add("ended");
    }

    [Fact]
    public void The_game_does_not_leap_ahead_after_the_system_has_stopped_its_loop()
    {
        var clocks = new Clocks();
        clocks.Advance(0.1);
        clocks.Advance(3600);
        Assert.Equal((1 / 3f, 3600), (clocks.Delta, clocks.UnscaledDelta));
        Assert.Equal((0.1 + 1 / 3.0, 3600.1), (clocks.Now, clocks.UnscaledNow));
    }

#if DEBUG
    [Fact]
#else
    [Fact(Skip = "The main-thread check is compiled into Debug builds only.")]
#endif
    public void Scene_access_from_another_thread_throws()
    {
        using var host = new HeadlessHost();
        var o = new SceneObject("o");
        var allowed = new List<int>();
        Action[] calls = [() => new SceneObject("x"), () => o.Name = "x", () => o.Layer = 1, () => o.Transform.Position = default,
            () => SceneObject.Find("o"), () => Time.Scale = 2, () => DataObject.Create<DataObject>(),
            () => MainThread.Context.Send(_ => { }, null)];
        var thread = new Thread(() =>
        {
            for (int i = 0; i < calls.Length; i++)
            {
                try
                {
                    calls[i]();
                    allowed.Add(i);
                }
                catch (InvalidOperationException)
                {
                    // Expected: the call was rejected.
                }
            }
        });
        thread.Start();
        thread.Join();
        Assert.Empty(allowed);
    }

    [Theory]
    [InlineData("https://a.b/c?x=1 2", true)]
    [InlineData("market://details?id=x", true)]
    [InlineData("FILE:///etc/passwd", false)]
    [InlineData("/etc/passwd", false)]
    [InlineData(@"\\host\share", false)]
    [InlineData("a.b/c", false)]
    [InlineData("", false)]
    public void OpenUrl_accepts_only_absolute_non_file_URLs(string address, bool isOpened)
    {
        using var host = new HeadlessHost();
        Assert.Equal(isOpened, App.OpenUrl(address));
        Assert.Equal(isOpened ? [address] : [], host.OpenedUrls);
        Assert.Equal(isOpened ? 0 : 1, host.Entries.Count);
    }

    private sealed class Worker : StageBehaviour, IManagedUpdate
    {
        [NotStored] public List<string> Log = [];

        public void ManagedUpdate() => Log.Add("update");

        protected override void OnStarted() => Log.Add("start");
        protected override void OnFrame() => Log.Add("frame");
        protected override void OnLateFrame() => Log.Add("late");
        protected override void OnDestroyed() => Log.Add("removed");
    }
}
