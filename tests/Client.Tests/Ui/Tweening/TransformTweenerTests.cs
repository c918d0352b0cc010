using Engine.Hosting;
using Engine.Scene;

namespace Client.Tests.Ui.Tweening;

public sealed class TransformTweenerTests
{
    [Fact]
    public void Each_transform_tweener_reaches_its_target()
    {
        using var host = new HeadlessHost();
        (string Name, Func<SceneObject, TweenerBase> Start, Func<Transform, Vector3> Value, Vector3 End)[] cases =
        [
            ("position", o => TweenerPosition.To(o, 1, new(4, 5, 6)), t => t.LocalPosition, new(4, 5, 6)),
            ("position by", o => TweenerPosition.By(o, 1, new(4, 5, 6)), t => t.LocalPosition, new(5, 7, 9)),
            ("position x", o => TweenerPositionX.To(o, 1, 4), t => t.LocalPosition, new(4, 2, 3)),
            ("position y", o => TweenerPositionY.By(o, 1, 4), t => t.LocalPosition, new(1, 6, 3)),
            ("position z", o => TweenerPositionZ.By(o, 1, 4), t => t.LocalPosition, new(1, 2, 7)),
            ("scale by", o => TweenerScale.By(o, 1, new(2, 3, 4)), t => t.LocalScale, new(4, 6, 8)),
            ("scale x by", o => TweenerScaleX.By(o, 1, 2), t => t.LocalScale, new(4, 2, 2)),
            ("scale y", o => TweenerScaleY.To(o, 1, 3), t => t.LocalScale, new(2, 3, 2)),
            ("scale z by", o => TweenerScaleZ.By(o, 1, 3), t => t.LocalScale, new(2, 2, 5)),
            ("rotation", o => TweenerRotation.To(o, 1, new(0, 90, 0)), t => t.Forward, Vector3.UnitX),
            ("rotation x", o => TweenerRotationX.To(o, 1, 90), t => t.Forward, -Vector3.UnitY),
            ("rotation y by", o => TweenerRotationY.By(o, 1, 450), t => t.Forward, Vector3.UnitX),
            ("rotation z", o => TweenerRotationZ.To(o, 1, 90), t => t.Right, Vector3.UnitY),
            ("curve", o => TweenerBezier.Move(o, 1, new Bezier(default, new(0, 9, 0), default, new(8, 0, 0))), t => t.LocalPosition, new(8, 0, 0)),
        ];
        foreach (var (name, start, value, end) in cases)
        {
            var obj = new SceneObject(name) { Transform = { LocalPosition = new(1, 2, 3), LocalScale = new(2) } };
            TweenerBase tween = start(obj);
            host.Step(0.5f);
            Assert.Equal(0.5f, tween.progress);
            host.Step(0.6f);
            Assert.True(Vector3.Distance(end, value(obj.Transform)) < 0.0001f, $"{name}: {value(obj.Transform)}");
            Assert.False(tween.Enabled || tween.IsPlaying);
        }
    }

    [Fact]
    public void A_tween_waits_for_its_delay_and_invokes_its_callback_once()
    {
        using var host = new HeadlessHost();
        var obj = new SceneObject("a");
        List<TweenerBase?> calls = [];
        TweenerPositionX tween = TweenerPositionX.To(obj, 1, 10, () => calls.Add(TweenerBase.currentTween));
        tween.delay = 0.5f;
        host.Step(0.25f);
        Assert.Equal((-0.25f, 0), (tween.progress, obj.Transform.LocalPosition.X));
        host.Step(0.25f);
        Assert.Equal(0.25f, tween.progress);
        host.Step(0.25f, 5);
        Assert.Equal([tween], calls);
        Assert.Null(TweenerBase.currentTween);

        tween.delay = 0;
        TweenerBase.RePlay(tween, forward: false);
        Assert.Equal(0, obj.Transform.LocalPosition.X);
        host.Step(0.25f);
        Assert.Equal(7.5f, obj.Transform.LocalPosition.X);
    }

    [Fact]
    public void A_callback_can_start_the_same_tweener_again()
    {
        using var host = new HeadlessHost();
        var obj = new SceneObject("a");
        TweenerPositionX tween = TweenerPositionX.To(obj, 1, 10, () => TweenerPositionX.To(obj, 1, 20));
        host.Step(1, 1);
        Assert.True(tween.IsPlaying && tween.Enabled);
        host.Step(1, 1);
        Assert.Equal((20, false), (obj.Transform.LocalPosition.X, tween.IsPlaying));

        TweenerPositionX.To(obj, 0, 5, () => Assert.Fail("A tween without a duration must not invoke its callback."));
        Assert.Equal((5, false, true), (obj.Transform.LocalPosition.X, tween.Enabled, tween.IsPlaying));
    }

    [Fact]
    public void Loop_repeats_and_PingPong_reverses()
    {
        using var host = new HeadlessHost();
        TweenerPositionX turning = TweenerPositionX.To(new SceneObject("a"), 1, 1), repeating = TweenerPositionX.To(new SceneObject("b"), 1, 1);
        (turning.loop, repeating.loop) = (TweenerBase.LoopStyle.PingPong, TweenerBase.LoopStyle.Loop);
        turning.ease = EaseFunctions.Ease.QuadIn;
        host.Step(0.25f, 5);
        Assert.Equal((0.5625f, 0.25f), (turning.trans.LocalPosition.X, repeating.trans.LocalPosition.X));
        Assert.False(turning.Forward);
        TweenerPositionX.To(turning.SceneObject, 1, 5);
        host.Step(1, 1);
        Assert.Equal(5, turning.trans.LocalPosition.X);
    }

    [Fact]
    public void An_axis_rotation_stops_the_running_rotation_tweener()
    {
        using var host = new HeadlessHost();
        var obj = new SceneObject("a");
        TweenerRotation whole = TweenerRotation.To(obj, 1, new(0, 90, 0));
        host.Step(0.5f);
        TweenerRotationZ.To(obj, 1, 30);
        host.Step(1);
        Assert.False(whole.Enabled);
        Assert.Equal(new Vector3(0, 45, 30), whole.rotation);
    }
}
