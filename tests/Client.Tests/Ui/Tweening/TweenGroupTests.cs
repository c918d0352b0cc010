using Engine.Hosting;
using Engine.Scene;

namespace Client.Tests.Ui.Tweening;

public sealed class TweenGroupTests
{
    private readonly List<bool> ends = [];

    [Fact]
    public void Groups_start_after_their_delay()
    {
        using var host = new HeadlessHost();
        UIPlayTween player = Player((0, 1), (0.5f, 1));
        player.PlayForward(reset: false);
        player.UpdateStep(0.3f);
        Assert.Equal([1.3f, 1], Scales(player));
        player.UpdateStep(0.3f);
        Assert.Equal([1.6f, 1.1f], Scales(player));
        player.PlayForward(reset: false);
        Assert.Equal(0.6f, player.GetCurTime(), 4);
        player.UpdateStep(0.8f);
        Assert.Empty(ends);
        player.UpdateStep(0.2f);
        player.UpdateStep(0.2f);
        Assert.Equal([true], ends);
        Assert.Equal([2, 2], Scales(player));

        player.PlayForward(reset: false);
        Assert.Equal([2, 2], Scales(player));
        player.PlayForward(reset: true);
        Assert.Equal([1, 1], Scales(player));
    }

    [Fact]
    public void PlayReverse_continues_from_the_current_time()
    {
        using var host = new HeadlessHost();
        UIPlayTween player = Player((0, 1), (0.5f, 1));
        player.PlayForward(reset: false);
        player.UpdateStep(1.2f);
        player.PlayReverse(reset: false);
        Assert.Equal([2, 1.7f], Scales(player));
        player.UpdateStep(0.3f);
        Assert.Equal([1.9f, 1.4f], Scales(player));
        player.UpdateStep(1);
        player.UpdateStep(1);
        Assert.Equal([1, 1], Scales(player));
        Assert.Equal([false], ends);
    }

    [Fact]
    public void A_completion_handler_may_call_UpdateTweenList()
    {
        using var host = new HeadlessHost();
        UIPlayTween player = Player((0, 0), (0, 1));
        player.tweenData![0].tweenList[0].AddOnFinished(() => player.UpdateTweenList(reset: false));
        player.PlayForward(reset: false);
        Assert.Equal(2, Scales(player)[0]);
    }

    [Fact]
    public void A_panel_that_reopens_when_it_has_closed_moves_again()
    {
        using var host = new HeadlessHost();
        UIPlayTween player = Player((0, 1));
        player.PlayForward(reset: false);
        player.UpdateStep(1.1f);
        player.PlayReverse(reset: false);
        int closed = 0;
        player.tweenData![0].tweenList[0].AddOnFinished(() =>
        {
            closed++;
            player.PlayForward(reset: false);
        });
        player.UpdateStep(1.1f);
        Assert.Equal((1, 1), (closed, Scales(player)[0]));
        player.UpdateStep(0.25f);
        Assert.Equal([1.25f], Scales(player));
    }

    [Fact]
    public void Stop2End_and_Reset2Forward_jump_to_the_ends()
    {
        using var host = new HeadlessHost();
        UIPlayTween player = Player((0, 1));
        player.PlayForward(reset: false);
        player.deleteOnFinishedWhenCalled = true;
        float scale = 0;
        player.onFinished += _ =>
        {
            scale = Scales(player)[0];
            player.onFinished = _ => ends.Add(true);
        };
        player.Stop2End(callOnFinished: true);
        // The callback comes before the jump.
        Assert.Equal((1, 2), (scale, Scales(player)[0]));
        player.Stop2End(callOnFinished: true);
        Assert.Equal([false, true], ends);
        player.PlayForward(reset: true);
        player.UpdateStep(0.1f);
        Assert.Equal([2], Scales(player));
        player.Reset2Forward();
        Assert.Equal((0, 1), (player.GetCurTime(), Scales(player)[0]));
    }

    /// <summary>Covers steps that land exactly on the end, and tweeners that rounding leaves just short of it.</summary>
    [Theory]
    [InlineData(0.2f, 1 / 60f)]
    [InlineData(0.25f, 1 / 60f)]
    [InlineData(0.7f, 1 / 30f)]
    [InlineData(0.7f, 1 / 60f)]
    [InlineData(0.5f, 0.25f)]
    public void A_loop_never_stalls(float length, float step)
    {
        using var host = new HeadlessHost();
        foreach (UITweener.Style style in (UITweener.Style[])[UITweener.Style.Loop, UITweener.Style.PingPong])
        {
            foreach (bool forward in (bool[])[true, false])
            {
                UIPlayTween player = Player((0, length));
                int finishes = 0;
                player.tweenData![0].tweenList[0].AddOnFinished(() => finishes++);
                player.style = style;
                if (!forward)
                    player.Stop2End(callOnFinished: false);
                finishes = 0;
                if (forward)
                    player.PlayForward(reset: false);
                else
                    player.PlayReverse(reset: false);
                int still = 0;
                for (int i = 0; i < 1000; i++)
                {
                    float before = Scales(player)[0];
                    player.UpdateStep(step);
                    still = Scales(player)[0] == before ? still + 1 : 0;
                    Assert.True(still < 3, $"{style} forward {forward} stands still in step {i}");
                }

                // Reversing carries no time over, so each run may lose up to one step.
                Assert.InRange(finishes, (int)(1000 / MathF.Ceiling(length / step + 0.01f)) - 1, (int)(1000 * step / length) + 1);
                Assert.Empty(ends);
            }
        }
    }

    /// <summary>Whether rounding leaves the tweener short of its end depends on the frame rate.</summary>
    [Theory]
    [InlineData(1 / 60f)]
    [InlineData(1 / 30f)]
    [InlineData(0.05f)]
    public void A_tweener_calls_its_handlers_before_its_group_hides_the_panel(float frame)
    {
        using var host = new HeadlessHost();
        for (float duration = 0.05f; duration < 2; duration += 0.05f)
        {
            int calls = 0;
            var panel = new SceneObject("panel");
            var slide = new SceneObject("content", panel.Transform).Add<TweenPosition>();
            slide.duration = duration;
            var group = panel.Add<UIPlayTween>();
            group.tweenData = [new UITweenData { tweenTarget = slide.SceneObject }];
            group.UpdateTweenList(reset: true);
            slide.AddOnFinished(() => calls++);
            group.onFinished = _ => panel.Active = false;
            group.PlayForward(reset: false);
            host.Step(frame, (int)(duration / frame) + 3);
            Assert.False(panel.Active);
            Assert.True(calls == 1, $"The tweener of {duration} s never called its handler.");
        }
    }

    [Fact]
    public void Excess_time_carries_into_the_next_loop()
    {
        using var host = new HeadlessHost();
        UIPlayTween player = Player((0, 1));
        player.style = UITweener.Style.Loop;
        player.PlayForward(reset: false);
        player.UpdateStep(1.03f);
        Assert.Equal(0.03f, player.GetCurTime(), 4);
        Assert.Equal(1.03f, Scales(player)[0], 4);
    }

    [Fact]
    public void The_timeline_collects_its_tweeners_and_autoplays_when_enabled()
    {
        using var host = new HeadlessHost();
        var target = new SceneObject("target");
        var child = new SceneObject("child", target.Transform) { Active = false };
        target.Add<TweenScale>().to = new(2);
        child.Add<TweenScale>().to = new(2);
        var player = new SceneObject("player").Add<UIPlayTween>();
        player.tweenData = [new UITweenData { tweenTarget = target }];
        player.UpdateTweenList(reset: true);
        Assert.Equal(2, player.tweenData[0].tweenList.Count);
        player.playMode = UIPlayTween.EPlayMode.EnableAutoPlay;
        player.Enabled = false;
        player.Enabled = true;
        host.Step(0.25f);
        Assert.Equal([1.25f, 1.25f], Scales(player));
        player.Enabled = false;
        player.Enabled = true;
        Assert.Equal([1, 1], Scales(player));
    }

    private UIPlayTween Player(params (float Delay, float Duration)[] groups)
    {
        var player = new SceneObject("player").Add<UIPlayTween>();
        player.onFinished = ends.Add;
        player.tweenData = [.. groups.Select(group =>
        {
            var target = new SceneObject("target");
            var tween = target.Add<TweenScale>();
            (tween.to, tween.duration) = (new(2), group.Duration);
            return new UITweenData { delay = group.Delay, tweenTarget = target };
        })];
        player.UpdateTweenList(reset: true);
        return player;
    }

    private static float[] Scales(UIPlayTween player) =>
        [.. player.tweenData!.SelectMany(group => group.tweenList).Select(tween => MathF.Round(tween.Transform.LocalScale.X, 5))];
}
