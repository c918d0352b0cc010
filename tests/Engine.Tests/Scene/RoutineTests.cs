using System.Collections;
using Engine.Hosting;
using Engine.Scene;

namespace Engine.Tests.Scene;

public sealed class RoutineTests
{
    private readonly List<string> log = [];

    [Fact]
    public void A_coroutine_starts_synchronously_and_every_yield_costs_a_frame()
    {
        using var host = new HeadlessHost();
        var behaviour = new SceneObject("o").Add<Recorder>();
        behaviour.StartRoutine(Steps());
        Assert.Equal("a", Taken());
        host.Step();
        Assert.Equal("b", Taken());
        host.Step();
        Assert.Equal("c", Taken());
        behaviour.Enabled = false;
        host.Step();
        Assert.Equal("d end", Taken());

        IEnumerator Steps()
        {
            log.Add("a");
            yield return null;
            log.Add("b");
            yield return Array.Empty<int>().GetEnumerator();
            log.Add("c");
            yield return null;
            log.Add("d");
            yield return Wait.EndOfFrame;
            log.Add("end");
        }
    }

    [Fact]
    public void Deactivating_the_object_stops_its_coroutine_at_the_next_yield()
    {
        using var host = new HeadlessHost();
        var behaviour = new SceneObject("o").Add<Recorder>();
        Routine routine = behaviour.StartRoutine(Steps())!;
        host.Step(frames: 3);
        Assert.Equal("off rest", Taken());
        Assert.False(routine.IsRunning);

        behaviour.SceneObject.Active = false;
        Routine? handle = routine;
        Assert.Null(behaviour.RestartRoutine(ref handle, Steps()));
        Assert.Same(routine, handle);
        Assert.Single(host.Entries);

        IEnumerator Steps()
        {
            yield return null;
            log.Add("off");
            behaviour.SceneObject.Active = false;
            behaviour.SceneObject.Active = true;
            log.Add("rest");
            yield return null;
            log.Add("never");
        }
    }

    [Fact]
    public void RestartRoutine_stores_the_handle_before_the_first_step()
    {
        using var host = new HeadlessHost();
        var behaviour = new SceneObject("o").Add<Recorder>();
        Routine? handle = behaviour.StartRoutine(Other());
        Routine? old = handle;
        behaviour.RestartRoutine(ref handle, Steps());
        host.Step(frames: 2);
        Assert.Equal("first", Taken());
        Assert.False(old!.IsRunning || handle!.IsRunning);

        IEnumerator Steps()
        {
            log.Add("first");
            behaviour.StopRoutine(handle);
            yield return null;
            log.Add("never");
        }

        IEnumerator Other()
        {
            yield return null;
            log.Add("other");
        }
    }

    [Fact]
    public void A_coroutine_stops_when_its_component_is_destroyed_or_its_predicate_stops_it()
    {
        using var host = new HeadlessHost();
        var stays = new SceneObject("o").Add<Recorder>();
        var goes = stays.SceneObject.Add<Recorder>();
        Routine endless = goes.StartRoutine(Endless())!, tested = stays.StartRoutine(Stops())!;
        host.Step();
        Assert.Equal("step step", Taken());
        Assert.False(tested.IsRunning);
        EngineObject.DestroyNow(goes);
        host.Step(frames: 2);
        Assert.Equal("", Taken());
        Assert.False(endless.IsRunning);

        IEnumerator Endless()
        {
            while (true)
            {
                log.Add("step");
                yield return null;
            }
        }

        IEnumerator Stops()
        {
            yield return Wait.Until(() =>
            {
                stays.StopAllRoutines();
                return true;
            });
            log.Add("never");
        }
    }

    [Fact]
    public void Waiting_for_a_coroutine_ends_when_it_is_stopped_or_throws()
    {
        using var host = new HeadlessHost();
        var behaviour = new SceneObject("o").Add<HasRoutine>();
        Routine fails = behaviour.StartRoutine(Fails())!;
        Routine endless = behaviour.StartRoutine("Endless")!;
        behaviour.StartRoutine(Waits());
        host.Step(frames: 2);
        Assert.Equal("failed", Taken());
        behaviour.StopRoutine("Endless");
        Assert.False(endless.IsRunning);
        host.Step();
        Assert.Equal("stopped", Taken());
        Assert.Equal(2, host.Entries.Count);

        IEnumerator Waits()
        {
            yield return fails;
            yield return Task.FromException(new InvalidOperationException("task"));
            log.Add("failed");
            yield return endless;
            log.Add("stopped");
        }

        static IEnumerator Fails()
        {
            yield return null;
            throw new InvalidOperationException("routine");
        }
    }

    [Fact]
    public void A_time_scale_of_zero_pauses_only_scaled_waits()
    {
        using var host = new HeadlessHost();
        var behaviour = new SceneObject("o").Add<Recorder>();
        Engine.Application.Time.Scale = 0;
        Wait kept = Wait.RealSeconds(0.1f);
        behaviour.StartRoutine(Game(Wait.Seconds(0.1f)));
        behaviour.StartRoutine(Game(Engine.Application.Await.Seconds(0.1f)));
        behaviour.StartRoutine(Real());
        host.Step(0.5f, 2);
        Assert.Equal((0f, 1f), (Engine.Application.Time.Delta, Engine.Application.Time.UnscaledNow));
        Assert.Equal("real again", Taken());

        IEnumerator Game(object wait)
        {
            yield return wait;
            log.Add("game");
        }

        IEnumerator Real()
        {
            yield return kept;
            log.Add("real");
            yield return kept;
            log.Add("again");
        }
    }

    /// <summary>Coroutines that start, stop and throw, and destroy or reuse their owners, while they wait for time, frames, tests and each other.</summary>
    [Fact]
    public void Random_coroutines_run_only_while_they_may_and_leave_nothing_behind()
    {
        foreach (int seed in Seeds.Many(20))
        {
            var random = new Random(seed);
            using var host = new HeadlessHost();
            var owners = new List<Recorder>();
            var routines = new List<Routine>();
            bool isCalm = false;
            int steps = 0;
            for (int frame = 0; frame < 100; frame++)
            {
                Interfere();
                host.Step(0.1f);
            }

            isCalm = true;
            host.Step(0.1f, 60);
            Assert.True(steps > 30, $"Seed {seed}: only {steps} steps");
            Assert.DoesNotContain(routines, static routine => routine.IsRunning);
            Assert.All(owners, static owner => Assert.Null(owner.FirstRoutine));
            Assert.All(host.Entries, static entry => Assert.Equal("FormatException: wild", entry.Text));

            IEnumerator Steps(Recorder owner, int count, bool isInner)
            {
                int life = owner.SceneObject.Life;
                for (; count > 0; count--)
                {
                    Assert.True(owner is { IsRemoved: false, SceneObject.ActiveInTree: true } && owner.SceneObject.Life == life, $"Seed {seed}");
                    steps++;
                    Interfere();
                    if (!isCalm && random.Next(20) == 0)
                        throw new FormatException("wild");
                    if (owner.IsRemoved)
                        yield break;
                    yield return random.Next(8) switch
                    {
                        0 => Wait.EndOfFrame,
                        1 => Wait.Seconds(random.NextSingle()),
                        2 => Wait.RealSeconds(float.NaN),
                        3 => Wait.Until(() => isCalm || random.Next(3) == 0),
                        4 when routines.Count > 0 && !isInner => routines[random.Next(routines.Count)] is { IsRunning: false } ended ? ended : null,
                        5 when !isInner => Steps(owner, 2, isInner: true),
                        _ => null,
                    };
                }
            }

            void Interfere()
            {
                if (isCalm)
                    return;
                owners.RemoveAll(static owner => owner == null);
                if (owners.Count < 4)
                    owners.Add(new SceneObject("o").Add<Recorder>());
                Recorder one = owners[random.Next(owners.Count)];
                switch (random.Next(12))
                {
                    case < 4 when one.SceneObject.ActiveInTree && routines.Count(static routine => routine.IsRunning) < 20:
                        routines.Add(one.StartRoutine(Steps(one, random.Next(1, 6), isInner: false))!);
                        break;
                    case 4 when routines.Count > 0:
                        one.StopRoutine(routines[random.Next(routines.Count)]);
                        break;
                    case 5:
                        one.StopAllRoutines();
                        break;
                    case 6:
                        one.SceneObject.Active = !one.SceneObject.Active;
                        break;
                    case 7:
                        one.SceneObject.Active = false;
                        one.SceneObject.Active = true;
                        break;
                    case 8:
                        EngineObject.DestroyNow(one.SceneObject);
                        break;
                    case 9:
                        EngineObject.Destroy(one);
                        break;
                }
            }
        }
    }

    private sealed class HasRoutine : Recorder
    {
        private IEnumerator Endless()
        {
            while (true)
                yield return null;
        }
    }

    private string Taken()
    {
        string text = string.Join(" ", log);
        log.Clear();
        return text;
    }
}
