using Engine.Hosting;
using Engine.Scene;

namespace Client.Tests.Ui.Tweening;

/// <summary>Starts, stops and destroys tweens at random, also from their handlers, and compares each call with a simple model.</summary>
public sealed class RandomTweenTests
{
    private const int MaxDepth = 3;

    private static readonly float[] frames = [0.01f, 0.05f, 0.3f, 1.5f];
    private static readonly float[] durations = [0, 0.05f, 0.3f, 1];

    private Random random = null!;
    private int depth;
    private bool isQuiet;

    [Fact]
    public void Each_end_of_a_tweener_calls_the_handlers_that_were_registered_when_it_came()
    {
        foreach (int seed in Seeds.Many(60))
        {
            using var host = Begin(seed);
            Model[] tweens = [new(this), new(this), new(this)];
            for (int i = 0; i < 60; i++)
            {
                for (int calls = random.Next(4); calls > 0; calls--)
                    Any(tweens).Call();
                host.Step(Any(frames));
                foreach (Model tween in tweens)
                    tween.AssertRoundsAreOver(seed);
            }

            // Left alone, each ends and stays at its end.
            isQuiet = true;
            foreach (Model tween in tweens)
                tween.Finish(host, seed);
            AssertLog(host, seed);
        }
    }

    [Fact]
    public void A_group_does_what_it_was_told_last()
    {
        foreach (int seed in Seeds.Many(60))
        {
            using var host = Begin(seed);
            var group = new Group(this);
            for (int i = 0; i < 60; i++)
            {
                for (int calls = random.Next(3); calls > 0; calls--)
                    group.Call();
                group.AssertState(seed);
                host.Step(Any(frames));
                group.AssertState(seed);
            }

            isQuiet = true;
            group.Finish(host, seed);
            AssertLog(host, seed);
        }
    }

    [Fact]
    public void A_transform_tweener_calls_back_once_for_each_run_that_ends()
    {
        foreach (int seed in Seeds.Many(60))
        {
            using var host = Begin(seed);
            var obj = new SceneObject("a");
            int run = 0, ended = 0;
            Start();
            for (int i = 0; i < 60; i++)
            {
                if (random.Next(3) == 0)
                    Start();
                host.Step(Any(frames));
            }

            isQuiet = true;
            Start();
            host.Step(0.5f, 5);
            Assert.True((run, 7f) == (ended, obj.Transform.LocalPosition.X), $"Seed {seed}: run {run}, last end {ended}.");
            Assert.Null(TweenerBase.currentTween);
            AssertLog(host, seed);

            void Start()
            {
                int mine = ++run;
                TweenerPositionX.To(obj, isQuiet ? 1 : Any(durations[1..]), isQuiet ? 7 : random.Next(5), () =>
                {
                    Assert.True(mine == run && ended < mine, $"Seed {seed}: the end of run {mine} came during run {run}.");
                    ended = mine;
                    Misbehave(Start);
                });
            }
        }
    }

    private HeadlessHost Begin(int seed)
    {
        random = new Random(seed);
        (depth, isQuiet) = (0, false);
        return new HeadlessHost();
    }

    private static void AssertLog(HeadlessHost host, int seed) =>
        Assert.All(host.Entries, entry => Assert.True(entry.Text == "FormatException: on purpose", $"Seed {seed}: {entry.Text} {entry.StackTrace}"));

    private T Any<T>(T[] values) => values[random.Next(values.Length)];

    /// <summary>What game code does in a callback: nothing, throw, or call back in.</summary>
    private void Misbehave(Action call, bool mayThrow = true)
    {
        if (isQuiet || depth == MaxDepth)
            return;
        depth++;
        for (int calls = random.Next(3); calls > 0; calls--)
            call();
        depth--;
        if (mayThrow && random.Next(6) == 0)
            throw new FormatException("on purpose");
    }

    /// <summary>A tweener that reports when it applies a value.</summary>
    private sealed class Probe : ValueTweener<float>
    {
        public Action<bool>? Applied { get; set; }

        public override float value { get; set; }

        public static Probe Begin(SceneObject obj, float duration, float to) => Run<Probe>(obj, duration, to)!;

        protected override void OnUpdate(float factor, bool isFinished)
        {
            value = Clamped(from, to, factor);
            Applied?.Invoke(isFinished);
        }
    }

    /// <summary>A tweener with the handlers that each of its ends has yet to call.</summary>
    private sealed class Model
    {
        private readonly RandomTweenTests test;
        private readonly Stack<List<Action>> rounds = [];
        private readonly List<Action> handlers = [];
        private readonly HashSet<Action> oneShots = [];
        private Probe tween;

        public Model(RandomTweenTests test)
        {
            this.test = test;
            tween = Add();
        }

        public void Call()
        {
            switch (test.random.Next(15))
            {
                case 0 or 1:
                    Forget();
                    Probe.Begin(tween.SceneObject, test.Any(durations), test.random.Next(9));
                    break;
                case 2: tween.Play(test.random.Next(2) == 0); break;
                case 3: tween.RePlay(test.random.Next(2) == 0); break;
                case 4: tween.Stop2Begin(); break;
                case 5: tween.Stop2End(test.random.Next(2) == 0); break;
                case 6: tween.duration = test.Any(durations); break;
                case 7: tween.Enabled = test.random.Next(2) == 0; break;
                case 12: tween.SceneObject.Active = !tween.SceneObject.Active; break;
                case 8:
                    Forget();
                    tween.SetOnFinished(Handler());
                    break;
                case 9 when handlers.Count > 0:
                    Action removed = test.Any(handlers.ToArray());
                    Forget(removed);
                    tween.RemoveOnFinished(removed);
                    break;
                case 10 when test.random.Next(5) == 0:
                    EngineObject.DestroyNow(tween.SceneObject);
                    rounds.Clear();
                    handlers.Clear();
                    tween = Add();
                    break;
                case 11:
                    Action once = Handler();
                    oneShots.Add(once);
                    tween.AddOnFinished(new EventDelegate(once, oneShot: true));
                    break;
                default: tween.AddOnFinished(Handler()); break;
            }
        }

        public void AssertRoundsAreOver(int seed)
        {
            while (rounds.TryPop(out List<Action>? left))
                Assert.True(left.Count == 0, $"Seed {seed}: {left.Count} handlers were not called.");
            Assert.Null(UITweener.current);
        }

        public void Finish(HeadlessHost host, int seed)
        {
            tween.SceneObject.Active = true;
            Probe.Begin(tween.SceneObject, 0.3f, 42);
            host.Step(0.1f);
            Assert.True(tween.value < 42, $"Seed {seed}: it has ended at once.");
            host.Step(0.1f, 5);
            Assert.True((tween.value, tween.Enabled) == (42, false), $"Seed {seed}: it stopped at {tween.value}.");
        }

        private Probe Add()
        {
            var probe = new SceneObject("a").Add<Probe>();
            probe.Applied = isFinished =>
            {
                if (probe != tween)
                    return;
                if (isFinished)
                    rounds.Push([.. handlers]);
                if (test.random.Next(8) == 0)
                    test.Misbehave(Call, mayThrow: false);
            };
            return probe;
        }

        private Action Handler()
        {
            Probe owner = tween;
            Action handler = null!;
            handler = () =>
            {
                if (owner != tween)
                    return;
                while (rounds.TryPeek(out List<Action>? over) && over.Count == 0)
                    rounds.Pop();
                Assert.True(rounds.TryPeek(out List<Action>? round) && round[0] == handler, "A handler was called that the end doesn't owe.");
                Assert.Same(tween, UITweener.current);
                round.RemoveAt(0);
                if (oneShots.Contains(handler))
                    Forget(handler);
                test.Misbehave(Call);
            };
            handlers.Add(handler);
            return handler;
        }

        private void Forget(Action handler)
        {
            handlers.Remove(handler);
            foreach (List<Action> round in rounds)
                round.Remove(handler);
        }

        private void Forget()
        {
            handlers.Clear();
            foreach (List<Action> round in rounds)
                round.Clear();
        }
    }

    /// <summary>A group with the state that its last command asked for.</summary>
    private sealed class Group
    {
        private readonly RandomTweenTests test;
        private readonly UIPlayTween group;
        private readonly Probe[] tweens;
        private readonly int[] ends;
        private bool? direction;
        private int finished;

        public Group(RandomTweenTests test)
        {
            this.test = test;
            group = new SceneObject("group").Add<UIPlayTween>();
            var data = new UITweenData[3];
            for (int i = 0; i < data.Length; i++)
            {
                data[i] = new UITweenData { delay = test.Any(durations), tweenTarget = new SceneObject("target") };
                Probe tween = data[i].tweenTarget!.Add<Probe>();
                (tween.duration, tween.to) = (test.Any(durations), 1);
            }

            tweens = [.. data.Select(each => each.tweenTarget!.Get<Probe>()!)];
            ends = new int[tweens.Length];
            group.tweenData = data;
            group.UpdateTweenList(reset: true);
            for (int i = 0; i < tweens.Length; i++)
            {
                int index = i;
                tweens[i].AddOnFinished(() =>
                {
                    ends[index]++;
                    test.Misbehave(Call);
                });
            }

            group.onFinished = _ =>
            {
                finished++;
                test.Misbehave(Call);
            };
        }

        public void Call()
        {
            switch (test.random.Next(10))
            {
                case 0 or 1:
                    direction = true;
                    group.PlayForward(test.random.Next(2) == 0);
                    break;
                case 2 or 3:
                    direction = false;
                    group.PlayReverse(test.random.Next(2) == 0);
                    break;
                case 4:
                    direction = null;
                    group.Stop2Begin();
                    break;
                case 5:
                    direction = null;
                    group.Stop2End(test.random.Next(2) == 0);
                    break;
                case 6:
                    direction = null;
                    group.Reset2Forward();
                    break;
                case 7:
                    direction = null;
                    group.UpdateTweenList(reset: true);
                    break;
                case 8:
                    group.UpdateTweenList(reset: false);
                    break;
                case 9:
                    // Showing a group rewinds it.
                    if (!group.SceneObject.Active)
                        direction = null;
                    group.SceneObject.Active = !group.SceneObject.Active;
                    break;
            }
        }

        /// <summary>A stopped group stands still; a playing one moves on in its direction.</summary>
        public void AssertState(int seed)
        {
            float before = group.GetCurTime();
            bool isMoving = direction != null;
            Assert.True(!isMoving || group.playDirection == (direction == true ? UIPlayTween.Direction.Forward : UIPlayTween.Direction.Reverse),
                $"Seed {seed}: it plays {group.playDirection}.");
            if (isMoving)
                return;
            group.UpdateStep(0.001f);
            Assert.True(before == group.GetCurTime(), $"Seed {seed}: it plays although it was stopped.");
        }

        public void Finish(HeadlessHost host, int seed)
        {
            group.SceneObject.Active = true;
            group.UpdateTweenList(reset: true);
            Array.Clear(ends);
            finished = 0;
            group.PlayForward(reset: false);
            host.Step(0.07f, 50);
            bool isEmpty = tweens.All(tween => tween.duration == 0) && group.tweenData!.All(data => data.delay == 0);
            Assert.True(finished == (isEmpty ? 0 : 1), $"Seed {seed}: it has ended {finished} times.");
            Assert.True(ends.All(count => count == 1) && tweens.All(tween => tween.value == 1), $"Seed {seed}: ends {string.Join(' ', ends)}.");
        }
    }
}
