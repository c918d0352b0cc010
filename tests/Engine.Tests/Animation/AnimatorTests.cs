using Engine.Animation;
using Engine.Application;
using Engine.Assets;
using Engine.Hosting;
using Engine.Rendering;
using Engine.Scene;

namespace Engine.Tests.Animation;

public sealed class AnimatorTests
{
    /// <summary>A one-second clip that moves the bone "arm" along x.</summary>
    private static MotionClip Clip(string name, float from, float to, bool loops = true) =>
        new(name, 1, loops, [new(NameHash.Of("arm"), new([0, 1], [new(from, 0, 0), new(to, 0, 0)], Vector3.Lerp), null, null)]);

    private static (Animator Animator, Transform Arm, Listener Listener) Make(params AnimationState[] states)
    {
        var o = new SceneObject("hero");
        var arm = new SceneObject("arm", new SceneObject("body", o.Transform).Transform);
        Animator animator = o.Add<Animator>();
        animator.Controller = new(states, states[0].Hash);
        return (animator, arm.Transform, o.Add<Listener>());
    }

    private sealed class Listener : StageBehaviour, IPoseListener
    {
        [NotStored] public readonly List<string> Seen = [];
        [NotStored] public int Poses;
        [NotStored] public Animator? Sleeper;
        [NotStored] public Action? Posed;

        public void PoseApplied()
        {
            Poses++;
            Posed?.Invoke();
        }

        private void OnStep(int foot) => Seen.Add($"{Time.Frame}:{foot}");
        private void OnRecycle() => SceneObject.Active = !(SceneObject.Active = false);
        private void OnWake() => Sleeper!.Enabled = true;
    }

    [Fact]
    public void Clip_events_fire_at_their_time_in_every_loop()
    {
        using var host = new HeadlessHost();
        MotionClip run = Clip("run", 0, 1);
        run.Events.Add(new(0.5f, "OnStep", 1));
        run.Events.Add(new(0, "OnStep", 0));
        var (animator, _, listener) = Make(new AnimationState("run", run, 1));
        animator.Advance(0);
        for (int i = 0; i < 10; i++)
        {
            host.Step(0.25f);
            animator.Advance(0);
        }

        Assert.Equal(["1:0", "2:1", "4:0", "6:1", "8:0", "10:1"], listener.Seen);
        Assert.Equal(2.5f, animator.NormalizedTime);
        Assert.True(listener.Poses > 10);
        animator.SceneObject.Active = false;
        animator.SceneObject.Active = true;
        Assert.Equal((NameHash.Of("run"), 0), (animator.State, animator.NormalizedTime));
    }

    [Fact]
    public void Enabling_an_older_animator_from_an_event_steps_no_animator_twice()
    {
        using var host = new HeadlessHost();
        Animator sleeper = Make(new AnimationState("idle", Clip("idle", 0, 0), 1)).Animator;
        MotionClip wakes = Clip("wakes", 0, 1);
        wakes.Events.Add(new(0.5f, "OnWake", null));
        var (animator, _, listener) = Make(new AnimationState("wakes", wakes, 1));
        sleeper.Enabled = false;
        // Enough removals to make the list of animators compact itself.
        for (int i = 0; i < 40; i++)
            EngineObject.DestroyNow(Make(new AnimationState("idle", null, 1)).Animator.SceneObject);
        listener.Sleeper = sleeper;
        host.Step(0.25f, 2);
        Assert.True(sleeper.IsActive);
        Assert.Equal(0.5f, animator.NormalizedTime);
    }

    [Theory]
    [InlineData(true)]
    [InlineData(false)]
    public void An_attached_part_never_takes_the_tracks_of_a_bone(bool beforeFirstFrame)
    {
        using var host = new HeadlessHost();
        // Older than the skeleton and earlier in tree order, like a pooled part under the head.
        var partBone = new SceneObject("arm", new SceneObject("hair").Transform);
        var (animator, arm, _) = Make(new AnimationState("run", Clip("run", 0, 4), 1));
        host.Step(0, beforeFirstFrame ? 0 : 1);
        partBone.Transform.Parent!.SetParent(animator.Transform, keepWorld: false);
        partBone.Transform.Parent.ChildIndex = 0;
        host.Step(0.25f);
        Assert.Equal((1, 0), (arm.LocalPosition.X, partBone.Transform.LocalPosition.X));
    }

    [Fact]
    public void Bones_that_a_clip_does_not_key_return_to_the_rest_pose()
    {
        using var host = new HeadlessHost();
        var (animator, arm, _) = Make(new AnimationState("still", new("still", 1, loops: true, []), 1), new("wave", Clip("wave", 10, 10), 1));
        arm.LocalPosition = new(2, 0, 0);
        animator.Play("wave");
        host.Step();
        // No clip keys the scale, so game code keeps control of it.
        arm.LocalScale = new(3);
        animator.CrossFade(NameHash.Of("still"), 0.5f);
        host.Step(0.25f);
        Assert.Equal(6, arm.LocalPosition.X, 4);
        host.Step(0.25f);
        Assert.Equal((2, 3), (arm.LocalPosition.X, arm.LocalScale.X));

        animator.Play("wave");
        host.Step();
        animator.SceneObject.Active = false;
        Assert.Equal(2, arm.LocalPosition.X);
    }

    [Fact]
    public void States_play_fade_and_stop_at_their_end()
    {
        using var host = new HeadlessHost();
        MotionClip clip = Clip("wave", 10, 20, loops: false);
        var (animator, arm, _) = Make(new AnimationState("idle", Clip("idle", 0, 0), 1), new("wave", clip, 2), new("back", clip, -1));
        int wave = NameHash.Of("wave");
        host.Step(0.5f);
        animator.CrossFade(wave, 0.5f);
        host.Step(0.25f);
        Assert.True(animator.InTransition);
        Assert.Equal(7.5f, arm.LocalPosition.X, 4);
        host.Step(0.25f);
        Assert.False(animator.InTransition);
        Assert.Equal((wave, 1, false), (animator.State, animator.NormalizedTime, animator.IsLooping));
        Assert.Equal(20, arm.LocalPosition.X);

        animator.Play("wave");
        host.Step(0.25f);
        Assert.Equal(1, animator.NormalizedTime);
        animator.Play("wave", 0.25f);
        animator.Advance(0);
        Assert.Equal(12.5f, arm.LocalPosition.X);
        animator.Play("dance");
        Assert.Equal(wave, animator.State);
        Assert.Single(host.Entries);

        animator.Play("back");
        host.Step(0.25f);
        Assert.Equal(17.5f, arm.LocalPosition.X);
    }

    [Fact]
    public void A_clip_goes_on_where_no_camera_looks()
    {
        using var host = new HeadlessHost(drawing: true);
        Transform arm = Make(new AnimationState("fly", Clip("fly", 0, 4), 1)).Arm;
        arm.SceneObject.Add<DrawnMesh>();
        host.Step(0.25f, 3);
        Assert.Equal(3, arm.LocalPosition.X);
    }

    [Fact]
    public void Two_cross_fades_in_one_frame_do_not_make_the_pose_jump()
    {
        using var host = new HeadlessHost();
        var (animator, arm, _) = Make([.. Places(0, 10, 20, 30)]);
        host.Step();
        animator.CrossFade(NameHash.Of("10"), 1);
        host.Step(0.5f);
        Assert.Equal(5, arm.LocalPosition.X, 0.1f);
        animator.CrossFade(NameHash.Of("20"), 1);
        animator.CrossFade(NameHash.Of("30"), 1);
        host.Step(0.01f);
        Assert.Equal(5, arm.LocalPosition.X, 0.5f);
    }

    [Theory]
    [InlineData(float.NaN)]
    [InlineData(float.PositiveInfinity)]
    [InlineData(1e30f)]
    public void An_animation_goes_on_after_a_frame_with_an_absurd_speed(float speed)
    {
        using var host = new HeadlessHost();
        MotionClip run = Clip("run", 0, 1);
        run.Events.Add(new(0.5f, "OnStep", 1));
        var (animator, _, listener) = Make(new AnimationState("run", run, 1));
        animator.Speed = speed;
        host.Step();
        animator.Advance(speed);
        animator.Play("run", speed);
        animator.Speed = 1;
        float before = animator.NormalizedTime;
        host.Step(0.25f);
        Assert.InRange(animator.NormalizedTime - before, 0.24f, 0.26f);
        Assert.InRange(listener.Seen.Count, 0, 2000);
    }

    [Fact]
    public void A_clip_with_a_single_key_raises_its_events_once_and_can_be_faded()
    {
        using var host = new HeadlessHost();
        var pose = new MotionClip("pose", 0, loops: true, []);
        pose.Events.Add(new(0, "OnStep", 7));
        var (animator, _, listener) = Make(new AnimationState("idle", null, 1), new AnimationState("pose", pose, 1));
        host.Step();
        animator.Play("pose");
        host.Step(frames: 3);
        Assert.Equal(["2:7"], listener.Seen);
        animator.CrossFade(NameHash.Of("idle"), 0.2f);
        Assert.True(animator.InTransition);
    }

    [Fact]
    public void The_next_owner_of_a_pooled_object_gets_no_events_of_the_former_one()
    {
        using var host = new HeadlessHost();
        MotionClip run = Clip("run", 0, 1);
        run.Events.AddRange([new(0.1f, "OnRecycle", null), new(0.2f, "OnStep", 1)]);
        var (_, _, listener) = Make(new AnimationState("run", run, 1));
        host.Step(0.3f);
        Assert.Empty(listener.Seen);
        Assert.True(listener.IsActive);
    }

    /// <summary>Each clip holds the arm at a place. Whatever is called, the arm moves on evenly, as a fade of a second does.</summary>
    [Fact]
    public void Random_cross_fades_never_make_the_pose_jump()
    {
        const float frame = 0.02f;
        foreach (int seed in Seeds.Many(25))
        {
            var random = new Random(seed);
            using var host = new HeadlessHost();
            var (animator, arm, _) = Make([.. Places(0, 10, 20, 30)]);
            host.Step();
            float before = arm.LocalPosition.X;
            for (int step = 0; step < 300; step++)
            {
                for (int i = random.Next(-4, 4); i > 0; i--)
                    animator.CrossFade(NameHash.Of($"{random.Next(4) * 10}"), 1, random.NextSingle());
                if (random.Next(20) == 0)
                    animator.Advance(0);
                animator.Speed = random.Next(10) switch { 0 => float.NaN, 1 => float.PositiveInfinity, 2 => 0, 3 => -1, _ => 1 };
                host.Step(frame);
                float now = arm.LocalPosition.X;
                Assert.True(MathF.Abs(now - before) <= 30 * frame * 1.01f, $"Seed {seed}, step {step}: from {before} to {now}");
                before = now;
            }

            int last = NameHash.Of("30");
            animator.Speed = 1;
            animator.CrossFade(last, 1);
            host.Step(0.1f, 11);
            Assert.Equal((last, false, 30), (animator.State, animator.InTransition, arm.LocalPosition.X));
        }
    }

    /// <summary>All times are multiples of 1/64, so the model's arithmetic is exact.</summary>
    [Fact]
    public void Events_fire_in_the_order_in_which_playback_passes_them()
    {
        foreach (int seed in Seeds.Many(25))
        {
            var random = new Random(seed);
            using var host = new HeadlessHost();
            bool loops = random.Next(2) == 0;
            MotionClip run = Clip("run", 0, 1, loops);
            int[] times = [.. Enumerable.Range(0, 64).Where(_ => random.Next(12) == 0)];
            run.Events.AddRange(times.Select(time => new ClipEvent(time / 64f, "OnStep", time)).OrderBy(_ => random.Next()));
            var (animator, _, listener) = Make(new AnimationState("run", run, 1));
            int place = 0;
            bool isFresh = true;
            for (int step = 0; step < 200; step++)
            {
                if (random.Next(20) == 0)
                {
                    (place, isFresh) = (random.Next(64), true);
                    animator.Play("run", place / 64f);
                }

                int frame = random.Next(1, 40), speed = random.Next(-2, 4);
                animator.Speed = speed;
                host.Step(frame / 64f);
                int end = place + frame * speed;
                if (!loops)
                    end = Math.Clamp(end, 0, Math.Max(64, place));
                int way = end >= place ? 1 : -1;
                var expected = new List<string>();
                for (int at = isFresh ? place : place + way; speed != 0 && at * way <= end * way; at += way)
                {
                    if (times.Contains((at % 64 + 64) % 64) && (loops || at < 64))
                        expected.Add($"{Time.Frame}:{(at % 64 + 64) % 64}");
                }

                Assert.True(expected.SequenceEqual(listener.Seen),
                    $"Seed {seed}, step {step}, {place} to {end}: {string.Join(' ', listener.Seen)} instead of {string.Join(' ', expected)}");
                listener.Seen.Clear();
                place = end;
                isFresh &= speed == 0;
            }
        }
    }

    private static IEnumerable<AnimationState> Places(params int[] places) =>
        places.Select(place => new AnimationState($"{place}", Clip($"{place}", place, place), 1));

    [Fact]
    public void An_override_controller_replaces_clips_and_resumes_after_being_unassigned()
    {
        using var host = new HeadlessHost();
        AnimationController slots = BuiltIn.Load<AnimationController>("controller1")!;
        Assert.Equal("State1 State15 15", $"{slots.Clips[0].Name} {slots.Clips[^1].Name} {slots.Clips.Count}");
        var own = new OverrideController { Base = slots };
        own["State2"] = Clip("jump", 0, 8);
        var (animator, arm, _) = Make(new AnimationState("none", null, 1));
        animator.Controller = own;
        animator.Play("State2", 0);
        host.Step(0.25f);
        Assert.Equal(2, arm.LocalPosition.X);
        animator.Controller = null;
        host.Step(0.25f);
        Assert.Equal((0, 2), (animator.State, arm.LocalPosition.X));
        own["State3"] = Clip("fall", 100, 100);
        animator.Controller = own;
        host.Step(0.25f);
        Assert.Equal((0.5f, 4), (animator.NormalizedTime, arm.LocalPosition.X));
        Assert.Contains(own.Clips, clip => clip.Name == "fall");
    }

    [Fact]
    public void A_running_animation_allocates_nothing()
    {
        using var host = new HeadlessHost();
        Make(new AnimationState("run", Clip("run", 0, 1), 1));
        Assert.Equal(0, Allocations.Of(() => host.Step(0.01f), times: 100));
    }
}
