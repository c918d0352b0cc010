using Engine.Hosting;
using Engine.Scene;
using QUON.Common;
using QUON.Common.ClientEvent;

namespace Client.Tests.Foundation;

/// <summary>Events, timers, operations and managers whose callbacks throw, call back in and destroy things. Nothing may be lost, called twice or left behind.</summary>
public sealed class RandomCallTests
{
    private const int Frames = 150, MaxDepth = 3;

    private readonly List<Job> jobs = [];
    private readonly List<Timer> timers = [];
    private readonly Dictionary<Timer, (int Fired, int Expected)> counts = [];
    private readonly List<int> heardIds = [];
    private Random random = new();
    private int depth, pushed, received;
    private bool isQuiet;

    [Theory]
    [MemberData(nameof(Seeds.Few), MemberType = typeof(Seeds))]
    public void Every_operation_ends_once_and_every_timer_fires_as_often_as_asked(int seed)
    {
        random = new Random(seed);
        using var host = new HeadlessHost();
        new SceneObject("managers").Add<Managers>();
        for (int frame = 0; frame < Frames; frame++)
        {
            for (int i = random.Next(4); i > 0; i--)
                Act();
            host.Step(0.1f);
        }

        // Let everything that still runs come to its end.
        isQuiet = true;
        host.Step(0.1f, frames: 200);
        Assert.NotEmpty(jobs);
        Assert.All(jobs, job => Assert.Equal((true, job.Handlers, 1), (job.IsDone, job.Ends, job.Starts)));
        Assert.All(counts, entry => Assert.Equal(entry.Value.Expected, entry.Value.Fired));
        Assert.Equal(pushed, received);
        Assert.DoesNotContain(host.Entries, entry => !entry.Text.Contains("on purpose") && !entry.Text.Contains("abort"));
    }

    private void Act()
    {
        switch (random.Next(8))
        {
            case 0 or 1:
                StartJob();
                break;
            case 2:
                // What an abort handler throws reaches the caller.
                Record.Exception(() => OperationSystem.ClearOperation(random.Next(2) == 0 ? "a" : "b"));
                break;
            case 3 or 4:
                StartTimer();
                break;
            case 5 when timers.Count > 0:
                Timer timer = timers[random.Next(timers.Count)];
                counts[timer] = (counts[timer].Fired, counts[timer].Fired);
                timer.Dispose();
                break;
            case 6:
                Register();
                break;
            default:
                Push();
                break;
        }
    }

    // What a game's callback does: other things first, then it may throw.
    private void CallBack()
    {
        if (isQuiet)
            return;
        if (depth < MaxDepth && random.Next(2) == 0)
        {
            depth++;
            Act();
            depth--;
        }

        if (random.Next(4) == 0)
            throw new InvalidOperationException("on purpose");
    }

    private void StartJob()
    {
        var job = new Job(this, steps: random.Next(5)) { Priority = (uint)random.Next(3), Handlers = random.Next(2) };
        for (int i = 0; i < job.Handlers; i++)
        {
            job.Completed += ended =>
            {
                ((Job)ended).Ends++;
                CallBack();
            };
        }

        jobs.Add(job);
        job.AutoStart(random.Next(3) switch { 0 => "a", 1 => "b", _ => null });
    }

    private void StartTimer()
    {
        int loop = random.Next(1, 4);
        Timer timer = null!;
        timer = Timer.New(() =>
        {
            counts[timer] = (counts[timer].Fired + 1, counts[timer].Expected);
            CallBack();
        }, random.Next(1, 10) * 0.05f, loop)!;
        counts[timer] = (0, loop);
        timers.Add(timer);
        timer.Start();
    }

    private void Register()
    {
        // Outside a dispatch only, so that the number of calls is known.
        if (depth > 0)
            return;
        int id = random.Next(3);
        ClientEventManager.Instance.RegisterEvent(id, new Listener(this).Hear);
        heardIds.Add(id);
    }

    private void Push()
    {
        int id = random.Next(3);
        pushed += heardIds.Count(each => each == id);
        ClientEventManager.Instance.PushEvent(id, isImmediately: true, 0, "with parameters, so never dropped");
    }

    private sealed class Managers : StageBehaviour
    {
        protected override void OnFrame() => MgrBase.UpdateAll(0.1f);
    }

    private sealed class Listener(RandomCallTests test)
    {
        public void Hear(ClientEvent occurred)
        {
            test.received++;
            test.CallBack();
        }
    }

    private sealed class Job(RandomCallTests test, int steps) : GameAsyncOperation
    {
        public int Steps { get; private set; } = steps;

        public int Starts { get; private set; }

        public int Ends { get; set; }

        public int Handlers { get; init; }

        protected override void OnStart() => Starts++;

        protected override void OnUpdate()
        {
            if (--Steps < 0)
                Status = test.random.Next(2) == 0 ? EOperationStatus.Succeed : EOperationStatus.Failed;
            test.CallBack();
        }

        protected override void OnAbort() => test.CallBack();
    }
}
