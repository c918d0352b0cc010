using Engine.Application;
using Engine.Hosting;
using Engine.Scene;
using Engine.Tweening;

namespace Engine.Tests.Tweening;

public sealed class TweenTests
{
    [Fact]
    public void A_value_is_set_once_per_frame_and_ends_exactly_at_its_target()
    {
        using var host = new HeadlessHost();
        var seen = new List<float>();
        var whole = new List<int>();
        int ends = 0;
        Tween tween = Tween.Value(1, 0.1f, 0.4f, seen.Add).OnEnd(() => ends++);
        Tween.Value(0, 10, 0, whole.Add);
        Tween straight = Tween.Value(0, 10, 0.4f, whole.Add);
        straight.Ease = t => t;
        Assert.Empty(seen);
        host.Step(0.1f, 6);
        Assert.Equal(4, seen.Count);
        Assert.Equal(1 - 0.9f * 0.75f, seen[1], 5);
        Assert.Equal(0.1f, seen[^1]);
        Assert.Equal([10, 2, 5, 8, 10], whole);
        Assert.Equal(1, ends);
        tween.Restart();
        host.Step();
        Assert.Equal(4, seen.Count);

        const int aboutADay = 100_000;
        Tween.Value(0f, 1, aboutADay, seen.Add).OnEnd(() => ends++);
        host.Step(aboutADay - 10);
        host.Step(frames: 610);
        Assert.Equal(2, ends);
    }

    [Fact]
    public void A_fade_between_two_whole_numbers_has_steps_in_between()
    {
        using var host = new HeadlessHost();
        float alpha = 0;
        Tween.Value(0, 1, 1, value => alpha = value);
        host.Step(0.25f);
        Assert.InRange(alpha, 0.1f, 0.9f);
    }

    [Fact]
    public void An_unscaled_tween_ignores_the_time_scale_and_can_pause_and_reverse()
    {
        using var host = new HeadlessHost();
        float scaled = 0, unscaled = 0;
        Tween.Value(0f, 1, 1, v => scaled = v);
        Tween way = Tween.Value(0f, 1, 1, v => unscaled = v);
        way.Unscaled = way.KeepAtEnd = true;
        way.Ease = t => t;
        Time.Scale = 0;
        host.Step(0.5f);
        Assert.Equal((0, 0.5f), (scaled, unscaled));
        way.Pause();
        host.Step(0.25f);
        way.PlayBackward();
        host.Step(0.25f);
        Assert.Equal(0.25f, unscaled);
        host.Step(0.5f);
        Assert.Equal(0, unscaled);
        Assert.False(way.IsPlaying);
        way.PlayForward();
        host.Step(2);
        Assert.Equal(1, unscaled);
        way.Restart();
        host.Step(0.5f);
        Assert.Equal(0.5f, unscaled);
    }

    [Fact]
    public void An_instant_tween_can_be_played_in_both_directions()
    {
        using var host = new HeadlessHost();
        float value = -1;
        Tween tween = Tween.Value(0f, 1, 0, v => value = v);
        tween.KeepAtEnd = true;
        tween.Pause();
        tween.PlayForward();
        host.Step();
        Assert.Equal(1, value);
        tween.PlayBackward();
        host.Step();
        Assert.Equal(0, value);
    }

    [Fact]
    public void Callbacks_may_kill_their_tween_or_throw_without_stopping_others()
    {
        using var host = new HeadlessHost();
        int sets = 0, ends = 0, others = 0;
        Tween? inSet = null, inEnd = null;
        inSet = Tween.Value(0f, 1, 1, _ =>
        {
            sets++;
            inSet!.Kill();
        }).OnEnd(() => ends++);
        inEnd = Tween.Value(0f, 1, 0, _ => { }).OnEnd(() => inEnd!.Kill());
        Tween.Value(0f, 1, 1, _ => throw new InvalidOperationException());
        Tween.Value(0f, 1, 1, _ => others++);
        host.Step(0.1f, 3);
        Assert.Equal((1, 0, 3, 3), (sets, ends, others, host.Entries.Count));
    }

    [Fact]
    public void A_tween_obeys_its_last_command_whichever_callback_gave_it()
    {
        foreach (int seed in Seeds.Many(200))
        {
            var random = new Random(seed);
            using var host = new HeadlessHost();
            float value = 0;
            float? end = 1;
            int runs = 1, ended = 0, depth = 0;
            Tween tween = null!;
            tween = Tween.Value(0f, 1, random.Next(3) * 0.2f, v =>
            {
                value = v;
                CallBack();
            }).OnEnd(() =>
            {
                Assert.True(value == 1 && ended < runs, $"Seed {seed}: run {runs} ended at {value} after {ended}.");
                ended = runs;
                CallBack();
            });
            tween.KeepAtEnd = true;
            for (int i = 0; i < 50; i++)
            {
                if (random.Next(3) == 0)
                    Call();
                host.Step(random.Next(4) * 0.1f);
            }

            depth = 3;
            host.Step(0.1f, 10);
            Assert.True((end == null || end == value) && !tween.IsPlaying, $"Seed {seed}: it stands at {value} instead of {end}.");
            Assert.All(host.Entries, entry => Assert.Equal("FormatException: on purpose", entry.Text));

            void Call()
            {
                switch (random.Next(4))
                {
                    case 0:
                        (end, runs) = (1, runs + 1);
                        tween.PlayForward();
                        break;
                    case 1:
                        end = 0;
                        tween.PlayBackward();
                        break;
                    case 2:
                        (end, runs) = (1, runs + 1);
                        tween.Restart();
                        break;
                    case 3:
                        end = null;
                        tween.Pause();
                        break;
                }
            }

            void CallBack()
            {
                if (depth == 3 || random.Next(3) > 0)
                    return;
                depth++;
                Call();
                depth--;
                if (random.Next(4) == 0)
                    throw new FormatException("on purpose");
            }
        }
    }

    [Fact]
    public void A_punch_returns_to_its_start_and_destroying_the_transform_kills_a_tween()
    {
        using var host = new HeadlessHost();
        var o = new SceneObject("o");
        o.Transform.LocalScale = new(2);
        Tween punch = Tween.PunchScale(o.Transform, new(1), 1, 4, 0.5f);
        var seen = new List<float>();
        for (int i = 0; i < 16; i++)
        {
            host.Step(1 / 16f);
            seen.Add(o.Transform.LocalScale.X);
        }

        Assert.True(seen.Max() > 2.5f && seen.Min() is < 1.8f and > 1.5f);
        Assert.Equal(2, seen[^1]);

        Tween scale = Tween.Scale(o.Transform, Vector3.One, 1);
        host.Step(0.1f);
        EngineObject.Destroy(o);
        host.Step(0.1f, 2);
        Assert.False(scale.IsPlaying || punch.IsPlaying);
        Assert.Empty(host.Entries);
    }

    [Fact]
    public void An_enemy_that_is_hit_during_its_punch_keeps_its_scale()
    {
        using var host = new HeadlessHost();
        Transform enemy = new SceneObject("enemy").Transform;
        for (int hit = 0; hit < 10; hit++)
        {
            Tween.PunchScale(enemy, new(0.3f), 0.5f, 4, 1);
            host.Step(0.06f, frames: 2);
            Assert.InRange(enemy.LocalScale.X, 0.7f, 1.3f);
        }

        host.Step(0.06f, frames: 10);
        Assert.Equal(Vector3.One, enemy.LocalScale);
    }

    [Fact]
    public void Random_tweens_end_once_each_time_and_never_after_they_were_killed()
    {
        foreach (int seed in Seeds.Many(20))
        {
            var random = new Random(seed);
            using var host = new HeadlessHost();
            var all = new List<Watched>();
            bool isCalm = false;
            for (int frame = 0; frame < 100; frame++)
            {
                Interfere();
                host.Step(0.1f);
            }

            isCalm = true;
            host.Step(0.1f, 20);
            foreach (Watched one in all)
                Assert.True(!one.Tween.IsPlaying && one.Ends <= one.Starts && (one.IsKilled || one.WasStopped || one.Ends == one.Starts), $"Seed {seed}");
            Assert.All(host.Entries, static entry => Assert.Equal("FormatException: wild", entry.Text));

            void Interfere()
            {
                if (isCalm)
                    return;
                if (all.Count < 5 || random.Next(8) == 0)
                {
                    var made = new Watched { Starts = 1 };
                    float seconds = new[] { 0, 0.05f, 0.5f, float.NaN, float.PositiveInfinity }[random.Next(5)];
                    made.Tween = Tween.Value(0f, 1, seconds, value =>
                    {
                        Assert.False(made.IsKilled);
                        made.IsBeingSet = true;
                        Act();
                        made.IsBeingSet = false;
                    }).OnEnd(() =>
                    {
                        Assert.False(made.IsKilled);
                        made.Ends++;
                        Act();
                    });
                    made.Tween.KeepAtEnd = true;
                    all.Add(made);
                    return;
                }

                Watched one = all[random.Next(all.Count)];
                switch (random.Next(8))
                {
                    case 0:
                        one.Tween.Kill();
                        one.IsKilled = true;
                        break;
                    case 1:
                        one.Tween.Pause();
                        one.WasStopped = true;
                        break;
                    case 2 when !one.Tween.IsPlaying && !one.IsKilled && !one.WasStopped && !one.IsBeingSet:
                        one.Starts++;
                        one.Tween.Restart();
                        break;
                }
            }

            void Act()
            {
                if (random.Next(4) == 0)
                    Interfere();
                if (!isCalm && random.Next(10) == 0)
                    throw new FormatException("wild");
            }
        }
    }

    private sealed class Watched
    {
        public Tween Tween = null!;
        public int Starts, Ends;
        public bool IsKilled, WasStopped, IsBeingSet;
    }
}
