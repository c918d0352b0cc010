using Engine.Application;
using Engine.Hosting;

namespace Client.Tests.Startup;

public sealed class TaskTimerTests : IDisposable
{
    private readonly HeadlessHost host = new();
    private readonly List<string> calls = [];

    public TaskTimerTests()
    {
        TaskTimeManager.OnInit();
        TaskTimeManager.OnInit();
    }

    public void Dispose() => host.Dispose();

    [Fact]
    public void Tasks_run_when_they_are_due()
    {
        int once = TaskTimeManager.DelayTime(Note("once"), 2);
        TaskTimeManager.IntervalTime(Note("thrice"), 1, 3);
        TaskTimeManager.IntervalTime(Note("later"), 1, 1, 1.5f, ignoreTimeScale: false);
        TaskTimeManager.IntervalFrame(Note("frames"), 2, 1);
        TaskTimeManager.DelayFrame(Note("frame"));
        TaskTimeManager.IntervalFrame(Note("never"), 0);
        int always = TaskTimeManager.Update(Note("always"));
        Assert.Equal(["frame", "always"], Step());
        Assert.Equal(["thrice", "frames", "always"], Step());
        Assert.Equal(["always"], Step());
        Assert.Equal(["once", "thrice", "always"], Step());
        Assert.False(TaskTimeManager.Remove(once));
        Assert.True(TaskTimeManager.Remove(always));
        Assert.Equal(["later"], Step());
        Assert.Equal(["thrice"], Step());
        Assert.Empty(Step(10));
    }

    [Fact]
    public void A_time_scale_of_zero_pauses_only_scaled_tasks()
    {
        TaskTimeManager.DelayTime(Note("scaled"), 2);
        TaskTimeManager.DelayTime(Note("real"), 2, ignoreTimeScale: true);
        Time.Scale = 0;
        Assert.Equal(["real"], Step(3));
        Time.Scale = 1;
        Assert.Equal(["scaled"], Step(3));
    }

    [Fact]
    public void A_late_task_runs_once_and_counts_from_then()
    {
        TaskTimeManager.IntervalTime(Note("a"), 1);
        Assert.Equal(["a"], Step(5.4f));
        Assert.Empty(Step(0.9f));
        Assert.Equal(["a"], Step(0.2f));
    }

    [Fact]
    public void A_task_may_remove_itself_and_others_and_add_new_ones()
    {
        int first = 0, second = 0;
        first = TaskTimeManager.IntervalTime(Note("first"), 1);
        second = TaskTimeManager.IntervalTime(() =>
        {
            calls.Add("second");
            Assert.True(TaskTimeManager.Remove(first));
            Assert.True(TaskTimeManager.Remove(second));
            Assert.False(TaskTimeManager.Remove(second));
            // The new task reuses a pooled record, which must keep nothing of the old task.
            TaskTimeManager.IntervalTime(Note("new"), 1, 2.5f);
        }, 1);
        TaskTimeManager.IntervalTime(Note("third"), 1);
        Assert.Equal(["first", "second", "third"], Step(1));
        Assert.Equal(["third"], Step(1));
        Assert.Equal(["third"], Step(1));
        Assert.Equal(["third"], Step(1.4f));
        Assert.Equal(["new"], Step(0.2f));
    }

    [Fact]
    public void An_error_is_logged_and_the_next_task_runs()
    {
        TaskTimeManager.Update(() => throw new InvalidOperationException("wrong"));
        TaskTimeManager.DelayFrame(() => throw new InvalidOperationException("wrong"));
        TaskTimeManager.DelayFrame(Note("next"));
        Assert.Equal(["next"], Step());
        Assert.Equal(2, host.Entries.Count(entry => entry.Kind == LogKind.Error && entry.Text.Contains("wrong", StringComparison.Ordinal)));
    }

    [Fact]
    public void A_frame_without_due_tasks_does_not_allocate()
    {
        for (int i = 0; i < 1000; i++)
            TaskTimeManager.DelayTime(Note(""), 1000);
        Assert.Equal(0, Allocations.Of(() => host.Step()));
    }

    private Action Note(string text) => () => calls.Add(text);

    private string[] Step(float seconds = 0.5f)
    {
        host.Step(seconds);
        string[] taken = [.. calls];
        calls.Clear();
        return taken;
    }
}
