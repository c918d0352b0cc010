using System.Collections.Concurrent;
using Engine.Application;
using Engine.Hosting;
using Package.Runtime.MiniRunTime.Base.Helper;
using Plugins.ORVKStageMailSDK;

namespace ClientKit.Tests.Mail;

public sealed class TaskQueueTests : IDisposable
{
    private readonly HeadlessHost host = new();
    private readonly ConcurrentQueue<string> ran = [];

    public void Dispose() => host.Dispose();

    [Fact]
    public void Tasks_run_back_to_back_and_a_restart_leaves_one_loop()
    {
        var queue = new CustomThreadMini(bResident: false);
        Assert.False(queue.QueueUserWorkItem(OneSecond, "refused"));
        queue.HandleStartAsync();
        Assert.False(queue.QueueUserWorkItem(null));
        queue.QueueUserWorkItem(OneSecond, "a");
        queue.QueueUserWorkItem(OneSecond, "dropped");
        host.Step(0.25f);

        queue.HandleEnd();
        queue.HandleStartAsync();
        foreach (string name in (string[])["b", "c", "d"])
            queue.QueueUserWorkItem(OneSecond, name);
        host.Step(0.25f, frames: 13);
        Assert.Equal("a> b> >a >b c> >c d> >d", string.Join(' ', ran));
        Assert.Equal(1, Count("HandleTaskFuncAsync-----exit"));
    }

    [Fact]
    public void A_throwing_task_ends_the_loop_until_it_is_ended_and_restarted()
    {
        var queue = new CustomThreadMini(bResident: true) { ThreadTag = "tag" };
        queue.HandleStartAsync();
        queue.QueueUserWorkItem(_ => throw new InvalidOperationException());
        host.Step(0.06f);
        queue.HandleStartAsync();
        Assert.True(queue.QueueUserWorkItem(OneSecond, "never"));
        host.Step(0.06f);
        Assert.Equal(1, Count("tag:HandleTaskFuncAsync--err:"));

        queue.HandleEnd();
        queue.HandleStartAsync();
        queue.QueueUserWorkItem(_ =>
        {
            ran.Enqueue("resident");
            return Task.CompletedTask;
        });
        host.Step(0.03f, frames: 6);
        Assert.Equal(["resident", "resident", "resident"], ran);
    }

    [Fact]
    public void A_pool_runs_early_tasks_and_loses_only_the_worker_whose_task_throws()
    {
        var pool = new CustomThread(2, bResident: false) { ThreadTag = "tag" };
        Assert.True(pool.QueueUserWorkItem(_ => throw new InvalidOperationException()));
        Assert.False(pool.QueueUserWorkItem(null));
        pool.handleStart();
        host.WaitUntil(() => Count("tag:HandleTaskFunc--err:") == 1);
        pool.QueueUserWorkItem(Note, "a");
        host.WaitUntil(() => !ran.IsEmpty);
        pool.handleEnd();
        Assert.False(pool.QueueUserWorkItem(Note, "refused"));
        host.WaitUntil(() => Count("HandleTaskFunc-----exit") == 2);
    }

    [Fact]
    public void A_worker_that_outlives_the_end_is_not_revived_by_a_restart()
    {
        var pool = new CustomThread(1, bResident: true);
        using var release = new ManualResetEventSlim();
        pool.handleStart();
        pool.QueueUserWorkItem(_ =>
        {
            Note("old");
            release.Wait();
        });
        host.WaitUntil(() => !ran.IsEmpty);
        pool.handleEnd();
        pool.handleStart();
        release.Set();
        host.WaitUntil(() => Count("HandleTaskFunc-----exit") == 1);

        pool.QueueUserWorkItem(Note, "new");
        host.WaitUntil(() => ran.Count >= 3);
        pool.handleEnd();
        Assert.Equal(["old", "new", "new"], ran.Take(3));
    }

    private void Note(object? name) => ran.Enqueue((string)name!);

    private async Task OneSecond(object? name)
    {
        Note(name + ">");
        await Await.Seconds(1);
        Note(">" + name);
    }

    private int Count(string text) => host.Entries.Count(entry => entry.Text.Contains(text));
}
