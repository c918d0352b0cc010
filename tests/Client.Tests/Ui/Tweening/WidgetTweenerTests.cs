using Engine.Application;
using Engine.Hosting;
using Engine.Scene;
using Engine.Ui;

namespace Client.Tests.Ui.Tweening;

public sealed class WidgetTweenerTests
{
    private readonly List<string> calls = [];

    [Fact]
    public void Each_widget_tweener_animates_its_property()
    {
        using var host = new HeadlessHost();
        (string Name, Func<SceneObject, UITweener?> Start, Func<SceneObject, object> Value, object Middle, object End)[] cases =
        [
            ("position", o => TweenPosition.Begin(o, 1, new(4, 0, 0), worldSpace: true),
                o => o.Transform.Position, new Vector3(2, 0, 0), new Vector3(4, 0, 0)),
            ("anchored", o => TweenAnchoredPosition.Begin(o, 1, new Vector3(4, 2, 9)),
                o => o.Get<UiRectangle>()!.AnchoredPosition, new Vector2(2, 1), new Vector2(4, 2)),
            ("rotation", o => TweenRotation.Begin(o, 1, Rotations.FromEuler(new(0, 90, 0))), o => MathF.Round(o.Transform.LocalAngles.Y, 3), 45f, 90f),
            ("scale", o => TweenScale.Begin(o, 1, new(3, 1, 1)), o => o.Transform.LocalScale, new Vector3(2, 1, 1), new Vector3(3, 1, 1)),
            ("colour", o => TweenColor.Begin(o, 1, new(1, 0, 0)), o => o.Get<SpriteImage>()!.Color, new Color(0.5f, 0, 0, 0.5f), new Color(1, 0, 0)),
            ("alpha", o => TweenAlphaGraphics.Begin(o, 1, 0), o => o.Get<SpriteImage>()!.Color, new Color(1, 1, 1, 0.5f), new Color(1, 1, 1, 0)),
            ("group", o => TweenAlphaCanvasGroup.Begin(o, 1, 0), o => o.Get<GroupAlpha>()!.Alpha, 0.5f, 0f),
            // 100.5 is rounded to the even neighbour.
            ("width", o => TweenWidth.Begin(o.Get<UiRectangle>(), 1, 101),
                o => o.Get<UiRectangle>()!.SizeDifference, new Vector2(100, 100), new Vector2(101, 100)),
            ("height", o => TweenHeight.Begin(o.Get<UiRectangle>(), 1, 50),
                o => o.Get<UiRectangle>()!.SizeDifference, new Vector2(100, 75), new Vector2(100, 50)),
        ];
        foreach (var (name, start, value, middle, end) in cases)
        {
            var obj = new SceneObject(name);
            obj.Add<SpriteImage>();
            obj.Add<GroupAlpha>();
            int calls = 0;
            UITweener tween = start(obj)!;
            tween.AddOnFinished(() => calls++);
            // The first step only records the start time.
            tween.UpdateStep(9, 1);
            tween.UpdateStep(0.5f, 1.5f);
            Assert.Equal((name, middle), (name, value(obj)));
            tween.UpdateStep(0.6f, 2.1f);
            Assert.Equal((name, end), (name, value(obj)));
            Assert.Equal((1, false), (calls, tween.Enabled));
        }
    }

    [Fact]
    public void Tweeners_leave_their_own_object_alone_once_their_target_is_gone()
    {
        using var host = new HeadlessHost();
        SceneObject panel = new("panel"), row = new("row", panel.Transform);
        var (own, other) = (panel.Add<UiRectangle>(), row.Add<UiRectangle>());
        var (group, otherGroup) = (panel.Add<GroupAlpha>(), row.Add<GroupAlpha>());
        panel.Add<TweenPosition>().target = row.Transform;
        panel.Get<TweenPosition>()!.to = new(50, 0, 0);
        panel.Add<TweenScale>().target = row.Transform;
        panel.Get<TweenScale>()!.to = new(2);
        panel.Add<TweenRotation>().target = row.Transform;
        panel.Get<TweenRotation>()!.to = new(0, 0, 90);
        panel.Add<TweenWidth>().target = other;
        panel.Add<TweenHeight>().target = other;
        (panel.Get<TweenWidth>()!.to, panel.Get<TweenHeight>()!.to) = (50, 50);
        panel.Add<TweenAlphaCanvasGroup>().target = otherGroup;
        panel.Get<TweenAlphaCanvasGroup>()!.to = 0;
        panel.Add<TweenTransform>().target = row.Transform;
        panel.Get<TweenTransform>()!.to = new SceneObject("place").Transform;
        panel.Get<TweenTransform>()!.to!.Position = new(0, 9, 0);
        host.Step(0.1f, frames: 3);
        Assert.NotEqual((1, new Vector3(1)), (otherGroup.Alpha, row.Transform.LocalScale));
        EngineObject.Destroy(row);
        host.Step(0.1f, frames: 20);
        Assert.Equal((default, default, new Vector3(1)), (panel.Transform.LocalPosition, panel.Transform.LocalAngles, panel.Transform.LocalScale));
        Assert.Equal((new Vector2(100), 1), (own.SizeDifference, group.Alpha));
        Assert.Empty(host.Entries);
    }

    [Fact]
    public void Easing_overshoots_a_scale_but_not_a_colour()
    {
        using var host = new HeadlessHost();
        var obj = new SceneObject("a");
        var image = obj.Add<SpriteImage>();
        TweenScale scale = TweenScale.Begin(obj, 1, new(2))!;
        TweenColor color = TweenColor.Begin(obj, 1, Color.White)!;
        scale.method = color.method = EaseFunctions.Ease.BackOut;
        scale.Sample(0.8f, isFinished: false);
        color.Sample(0.8f, isFinished: false);
        Assert.True(obj.Transform.LocalScale.X > 2);
        Assert.Equal(Color.White, image.Color);
        (scale.useCurve, scale.animationCurve) = (true, new Curve(new CurveKey(0, 7)));
        scale.Sample(1, isFinished: false);
        Assert.Equal(8, obj.Transform.LocalScale.X);
    }

    [Theory]
    [InlineData(UITweener.Style.PingPong, true, 0.75f, -1)]
    [InlineData(UITweener.Style.Loop, true, 0.25f, 1)]
    [InlineData(UITweener.Style.Loop, false, -1.25f, -1)]
    public void Loop_repeats_and_PingPong_reverses(UITweener.Style style, bool forward, float factor, int direction)
    {
        using var host = new HeadlessHost();
        TweenScale tween = TweenScale.Begin(new SceneObject("a"), 1, new(2))!;
        tween.style = style;
        tween.customUpdate = true;
        tween.Play(forward);
        tween.UpdateStep(0, 0);
        for (int i = 1; i <= 5; i++)
            tween.UpdateStep(0.25f, i * 0.25f);
        Assert.Equal((factor, direction), (tween.tweenFactor, tween.amountPerDelta));
        Assert.Equal(1 + Math.Max(0, factor), tween.value.X);
    }

    [Fact]
    public void A_tweener_stepped_back_past_its_start_finishes_there()
    {
        using var host = new HeadlessHost();
        TweenScale tween = TweenScale.Begin(new SceneObject("a"), 1, new(2))!;
        tween.customUpdate = true;
        tween.UpdateStep(0, 0);
        tween.UpdateStep(0.5f, 0.5f);
        tween.UpdateStep(-0.75f, 0.5f);
        Assert.Equal((0, 1, false), (tween.tweenFactor, tween.value.X, tween.Enabled));
    }

    [Fact]
    public void Delay_counts_from_the_first_step_and_time_scale_can_be_ignored()
    {
        using var host = new HeadlessHost();
        TweenScale slow = TweenScale.Begin(new SceneObject("a"), 1, new(2))!, real = TweenScale.Begin(new SceneObject("b"), 1, new(2))!;
        slow.delay = 0.5f;
        real.ignoreTimeScale = true;
        host.Step(0.25f, 2);
        Assert.Equal(0, slow.tweenFactor);
        host.Step(0.25f);
        Assert.Equal(0.25f, slow.tweenFactor);
        float before = real.tweenFactor;
        Time.Scale = 0;
        host.Step(0.125f);
        Assert.Equal((0.25f, before + 0.125f), (slow.tweenFactor, real.tweenFactor));
    }

    [Fact]
    public void Handlers_may_throw_and_remove_themselves()
    {
        using var host = new HeadlessHost();
        List<string> calls = [];
        TweenScale tween = TweenScale.Begin(new SceneObject("a"), 0, new(2))!;
        Assert.Equal((2, false), (tween.value.X, tween.Enabled));

        tween.AddOnFinished(Leave);
        tween.AddOnFinished(Leave);
        tween.AddOnFinished(new EventDelegate(() => calls.Add("once"), oneShot: true));
        tween.AddOnFinished(() => throw new InvalidOperationException("outer", new FormatException("inner")));
        tween.onFinished.Add(null!);
        tween.AddOnFinished(() => calls.Add("last " + (UITweener.current == tween)));
        tween.PlayForward();
        Assert.Equal(["leave", "once", "last True"], calls);
        Assert.Contains(host.Entries, entry => entry.Text == "FormatException: inner");
        tween.PlayReverse();
        Assert.Equal("last True", calls[^1]);
        Assert.Equal((4, 2), (calls.Count, tween.value.X));

        tween.SetOnFinished(() => calls.Add("only"));
        tween.Stop2End(callOnFinished: true);
        tween.Stop2End(callOnFinished: false);
        Assert.Equal((5, "only"), (calls.Count, calls[^1]));

        void Leave()
        {
            calls.Add("leave");
            tween.RemoveOnFinished(Leave);
        }
    }

    [Fact]
    public void Begin_on_a_null_or_destroyed_object_logs_an_error_with_the_tweener_type()
    {
        using var host = new HeadlessHost();
        var panel = new SceneObject("panel");
        EngineObject.DestroyNow(panel);
        Assert.Null(TweenScale.Begin(null, 1, default));
        Assert.Null(TweenScale.Begin(panel, 1, default));
        Assert.Equal(["Unable to add TweenScale to ", "Unable to add TweenScale to "], host.Entries.Select(entry => entry.Text));
    }

    [Theory]
    [InlineData(true)]
    [InlineData(false)]
    public void A_handler_registered_by_a_finish_handler_waits_for_the_next_end(bool replaces)
    {
        using var host = new HeadlessHost();
        var panel = new SceneObject("panel");
        TweenPosition slide = TweenPosition.Begin(panel, 0.5f, Vector3.UnitX)!;
        slide.AddOnFinished(Opened);
        host.Step(0.1f, 20);
        Assert.Equal(["opened at 1", "closed at 0"], calls);

        void Opened()
        {
            if (calls.Count > 0)
                return;
            calls.Add($"opened at {panel.Transform.LocalPosition.X}");
            if (replaces)
                slide.SetOnFinished(Closed);
            else
                slide.AddOnFinished(Closed);
            slide.PlayReverse();
        }

        void Closed() => calls.Add($"closed at {panel.Transform.LocalPosition.X}");
    }

    [Fact]
    public void Two_tweens_that_start_each_other_take_turns()
    {
        const int tooMany = 100;
        using var host = new HeadlessHost();
        var lamp = new SceneObject("lamp");
        MoveRight();
        host.Step(0.2f, 5);
        Assert.Equal(["right", "left"], calls);

        void MoveRight() => Move("right", Vector3.UnitX, MoveLeft);

        void MoveLeft() => Move("left", Vector3.Zero, MoveRight);

        void Move(string name, Vector3 target, Action next)
        {
            calls.Add(name);
            if (calls.Count < tooMany)
                TweenPosition.Begin(lamp, 0.5f, target)!.SetOnFinished(next);
        }
    }

    [Fact]
    public void Jumping_to_the_end_keeps_the_tween_that_the_finish_handler_starts()
    {
        using var host = new HeadlessHost();
        var panel = new SceneObject("panel");
        TweenPosition slide = TweenPosition.Begin(panel, 1, Vector3.UnitX)!;
        slide.AddOnFinished(() => TweenPosition.Begin(panel, 1, Vector3.UnitY));
        host.Step(0.1f, 3);
        slide.Stop2End(callOnFinished: true);
        host.Step(0.1f, 20);
        Assert.Equal(Vector3.UnitY, panel.Transform.LocalPosition);
    }

    [Fact]
    public void A_tween_that_was_once_instant_takes_its_time_again()
    {
        using var host = new HeadlessHost();
        var panel = new SceneObject("panel");
        TweenScale grow = TweenScale.Begin(panel, 1, new(2))!;
        host.Step(0.1f, 15);
        grow.duration = 0;
        grow.RePlay(forward: true);
        grow.duration = 1;
        grow.RePlay(forward: true);
        host.Step(0.1f, 3);
        Assert.InRange(panel.Transform.LocalScale.X, 1.1f, 1.4f);
    }

    [Fact]
    public void TweenActive_switches_its_target_only_at_the_ends()
    {
        using var host = new HeadlessHost();
        var obj = new SceneObject("a");
        var target = new SceneObject("b") { Active = false };
        var active = obj.Add<TweenActive>();
        active.from = 0;
        active.to = 1;
        active.target = target;
        active.Sample(0.5f, isFinished: false);
        Assert.False(target.Active);
        active.Sample(1, isFinished: false);
        Assert.True(target.Active);
        active.Sample(0.5f, isFinished: false);
        Assert.True(target.Active);
        active.Sample(0, isFinished: false);
        Assert.False(target.Active);
    }

    [Fact]
    public void TweenPlayUISound_plays_its_sound_at_the_end()
    {
        using var host = new HeadlessHost();
        var obj = new SceneObject("a");
        var sound = obj.Add<TweenPlayUISound>();
        sound.audio_name = "click";
        List<string?> played = [];
        sound.Sample(1, isFinished: true);
        TweenPlayUISound.playInterface = name =>
        {
            played.Add(name);
            return 0;
        };
        sound.Sample(0.9f, isFinished: false);
        sound.Stop2End(callOnFinished: true);
        Assert.Equal(["click"], played);
    }

    [Fact]
    public void TweenTransform_interpolates_the_pose_and_reparents_at_the_end()
    {
        using var host = new HeadlessHost();
        Transform moved = new SceneObject("a").Transform, to = new SceneObject("b").Transform;
        to.Position = new(8, 0, 0);
        to.Angles = new(0, 90, 0);
        to.LocalScale = new(3);
        TweenTransform tween = TweenTransform.Begin(moved.SceneObject, 1, to)!;
        tween.parentWhenFinished = true;
        tween.Sample(0.5f, isFinished: false);
        Assert.Equal((new Vector3(4, 0, 0), new Vector3(2)), (moved.Position, moved.LocalScale));
        Assert.Equal(45, moved.Angles.Y, 3);
        tween.Sample(1, isFinished: true);
        Assert.Same(to, moved.Parent);
        Assert.Equal(new Vector3(8, 0, 0), moved.Position);

        // The next run starts from the current pose, not from the cached one.
        to.Position = new(18, 0, 0);
        moved.SetParent(null, keepWorld: false);
        moved.Position = new(8, 0, 0);
        TweenTransform.Begin(moved.SceneObject, 1, to)!.Sample(0.5f, isFinished: false);
        Assert.Equal(new Vector3(13, 0, 0), moved.Position);
    }

    [Fact]
    public void A_spring_reaches_its_target_and_can_restart_from_its_callback()
    {
        using var host = new HeadlessHost();
        Assert.Equal(1 - MathF.Pow(0.99f, 100), SpringPosition.LerpFactor(10, 0.1f), 4);
        var obj = new SceneObject("a");
        int calls = 0;
        SpringPosition spring = SpringPosition.Begin(obj, new(10, 0, 0), 10);
        spring.onFinished = () =>
        {
            calls++;
            Assert.Same(spring, SpringPosition.current);
            SpringPosition.Begin(obj, default, 10);
        };
        host.Step(0.1f);
        Assert.Equal(6.34f, obj.Transform.LocalPosition.X, 2);
        host.Step(0.1f, 6);
        Assert.Equal((1, true), (calls, spring.Enabled));
        host.Step(0.1f, 9);
        Assert.Equal((1, false, 0), (calls, spring.Enabled, obj.Transform.LocalPosition.X));
    }

    [Fact]
    public void Running_tweeners_do_not_allocate()
    {
        using var host = new HeadlessHost();
        for (int i = 0; i < 50; i++)
        {
            TweenPosition.Begin(new SceneObject("a"), 1000, Vector3.One)!.method = EaseFunctions.Ease.BounceInOut;
            TweenerScale.To(new SceneObject("b"), 1000, Vector3.Zero).ease = EaseFunctions.Ease.ElasticOutIn;
        }

        var group = new SceneObject("group").Add<UIPlayTween>();
        group.SceneObject.Add<TweenScale>().duration = 1000;
        group.tweenData = [new UITweenData { tweenTarget = group.SceneObject }];
        group.UpdateTweenList(reset: true);
        group.PlayForward(reset: false);

        Assert.Equal(0, Allocations.Of(() => host.Step(), 20));
    }
}
