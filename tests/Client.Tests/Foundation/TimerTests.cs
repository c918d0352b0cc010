using Engine.Application;
using Engine.Hosting;

namespace Client.Tests.Foundation;

public sealed class TimerTests
{
    [Theory]
    [InlineData(0, 1)]
    [InlineData(1, 1)]
    [InlineData(3, 3)]
    [InlineData(-1, 5)]
    public void A_timer_fires_as_often_as_asked(int loop, int expected)
    {
        using var host = new HeadlessHost();
        int fired = 0, framesFired = 0;
        Timer timer = Timer.New(() => fired++, 1, loop)!;
        FrameTimer frameTimer = FrameTimer.New(() => framesFired++, 2, loop)!;
        timer.Start();
        frameTimer.Start();
        host.Step(0.5f, frames: 11);
        Assert.Equal((expected, expected), (fired, framesFired));
        Assert.Equal((loop < 0, loop < 0), (timer.IsRunning, frameTimer.IsRunning));
        timer.Dispose();
        frameTimer.Dispose();
        host.Step(0.5f, frames: 11);
        Assert.Equal(expected, fired);
    }

    [Fact]
    public void Only_unscaled_timers_run_at_time_scale_zero()
    {
        using var host = new HeadlessHost();
        string fired = "";
        Time.Scale = 0;
        Timer.New(() => fired += "scaled", 1)!.Start();
        Timer.New(() => fired += "unscaled", 1, unscaled: true)!.Start();
        host.Step(1, frames: 2);
        Assert.Equal("unscaled", fired);
    }

    [Fact]
    public void The_interval_can_be_changed_and_paused_while_running()
    {
        using var host = new HeadlessHost();
        int fired = 0;
        Timer timer = Timer.New(() => fired++, 5, -1)!;
        timer.Start(resetTime: true);
        host.Step(1);
        Assert.Equal(1, fired);
        timer.ResetTime(3);
        host.Step(1, frames: 2);
        timer.ResetTime(0);
        host.Step(1, frames: 2);
        Assert.Equal(1, fired);
        host.Step(1);
        Assert.Equal(2, fired);
        timer.Step();
        Assert.Equal(3, fired);

        timer.Stop();
        host.Step(1, frames: 5);
        timer.Start();
        host.Step(1, frames: 2);
        Assert.Equal(3, fired);
        host.Step(1);
        Assert.Equal(4, fired);
    }

    [Fact]
    public void A_frame_timer_counts_from_its_creation()
    {
        using var host = new HeadlessHost();
        int fired = 0;
        FrameTimer timer = FrameTimer.New(() => fired++, 3)!;
        host.Step(frames: 10);
        timer.Start();
        host.Step();
        Assert.Equal(1, fired);
    }

    [Fact]
    public void A_timer_that_is_started_again_waits_its_whole_interval()
    {
        using var host = new HeadlessHost();
        int fired = 0;
        Timer retry = Timer.New(() => fired++, 5)!;
        for (int i = 1; i <= 4; i++)
        {
            retry.Start();
            host.Step(0.5f, frames: 9);
            Assert.Equal(i - 1, fired);
            host.Step(0.5f);
            Assert.Equal((i, false), (fired, retry.IsRunning));
        }

        const int aboutADay = 100_000;
        retry.ResetTime(aboutADay);
        retry.Start();
        host.Step(frames: 600);
        host.Step(aboutADay - 9.9f);
        Assert.Equal(5, fired);
    }

    /// <summary>The first run comes after one second, the others after the next interval; 0 keeps the first one.</summary>
    [Theory]
    [InlineData(0, 4)]
    [InlineData(3, 2)]
    public void A_callback_may_start_its_timer_again(float nextInterval, int runs)
    {
        using var host = new HeadlessHost();
        int fired = 0;
        Timer timer = null!;
        timer = Timer.New(
            () =>
            {
                fired++;
                if (nextInterval > 0)
                    timer.ResetTime(nextInterval);
                timer.Start();
            },
            1)!;
        timer.Start();
        host.Step(0.5f, frames: 8);
        Assert.Equal(runs, fired);
        host.Step(0.5f);
        Assert.Equal(runs, fired);
    }

    [Fact]
    public void A_callback_may_give_its_timer_another_task()
    {
        using var host = new HeadlessHost();
        string fired = "";
        Timer timer = null!;
        timer = Timer.New(() => timer.Reset(() => fired += "tick ", 1, -1), 5)!;
        timer.Start();
        FrameTimer frameTimer = null!;
        frameTimer = FrameTimer.New(
            () =>
            {
                fired += "poll ";
                frameTimer.Reset(() => fired += "found ", 2, 1);
                frameTimer.Start();
            },
            2)!;
        frameTimer.Start();
        host.Step(1, frames: 7);
        Assert.Equal("poll found tick tick ", fired);
        Assert.False(frameTimer.IsRunning);
    }

    [Theory]
    [InlineData(1, false)]
    [InlineData(1, true)]
    [InlineData(3, false)]
    [InlineData(3, true)]
    public void A_task_from_the_callback_runs_as_often_as_asked(int times, bool starts)
    {
        using var host = new HeadlessHost();
        int volleys = 0, frames = 0;
        Timer timer = null!;
        timer = Timer.New(() =>
        {
            timer.Reset(() => volleys++, 1, times);
            if (starts)
                timer.Start();
        }, 2)!;
        timer.Start();
        FrameTimer frameTimer = null!;
        frameTimer = FrameTimer.New(() =>
        {
            frameTimer.Reset(() => frames++, 1, times);
            if (starts)
                frameTimer.Start();
        }, 2)!;
        frameTimer.Start();
        host.Step(1, frames: 12);
        Assert.Equal((times, times, false, false), (volleys, frames, timer.IsRunning, frameTimer.IsRunning));
    }

    [Fact]
    public void Errors_and_missing_callbacks_are_logged()
    {
        using var host = new HeadlessHost();
        Assert.Null(Timer.New(null, 1));
        Assert.Null(FrameTimer.New(null, 1));
        Assert.Equal(["【Error】callback is null", "【Error】callback is null"], host.Entries.Select(entry => entry.Text));

        Assert.Equal([1, 2], [Timer.DelayCall(null).Id, Timer.DelayCall(() => throw new NotSupportedException("no")).Id]);
        host.Step();
        Assert.StartsWith("[Timer] callback throw exception: no\n   at ", host.Entries[^1].Text);
        Assert.Equal(3, host.Entries.Count);
    }
}
