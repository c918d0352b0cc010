using Engine.Application;
using Engine.Hosting;
using Engine.Scene;

namespace Engine.Tests.Application;

public sealed class ThreadTests
{
    private static readonly List<int> seen = [];

    [Fact]
    public void Posted_work_and_messages_run_in_posting_order()
    {
        using var host = new HeadlessHost();
        seen.Clear();
        new SceneObject("target").Add<Target>();
        new SceneObject("target").Add<Target>();
        OnThread(() =>
        {
            MainThread.Post(() => seen.Add(1));
            Messages.Send("target", "Receive", "2");
            MainThread.Post(() =>
            {
                seen.Add(3);
                MainThread.Post(() => seen.Add(4));
                throw new InvalidOperationException("posted");
            });
            MainThread.Post(() => seen.Add(5));
        });
        host.Step();
        Assert.Equal([1, 2, 3, 5], seen);
        Assert.Single(host.Entries);
        host.Step();
        Assert.Equal([1, 2, 3, 5, 4], seen);
    }

    [Fact]
    public void Await_switches_threads_and_completes_waits_in_a_later_frame()
    {
        using var host = new HeadlessHost();
        var stop = new CancellationTokenSource();
        var steps = new List<string>();
        Task run = Run();
        Task cancelled = Await.Until(() => false, stop.Token);
        host.WaitUntil(() => run.IsCompleted);
        Assert.Equal(["True", "False", "True", "next 1", "seconds"], steps);
        stop.Cancel();
        host.Step();
        Assert.True(cancelled.IsCanceled);

        async Task Run()
        {
            steps.Add(MainThread.IsCurrent.ToString());
            await Await.PoolThread();
            steps.Add(MainThread.IsCurrent.ToString());
            await Await.MainThread();
            steps.Add(MainThread.IsCurrent.ToString());
            int frame = Time.Frame;
            await Await.NextFrame();
            steps.Add($"next {Time.Frame - frame}");
            await Await.Seconds(0.01f);
            steps.Add("seconds");
        }
    }

    [Fact]
    public void Forget_logs_a_fault_once_and_ignores_cancellation()
    {
        using var host = new HeadlessHost();
        var source = new TaskCompletionSource();
        source.Task.Forget();
        source.SetException(new FormatException("lost"));
        Task.FromCanceled(new CancellationToken(canceled: true)).Forget();
        host.WaitUntil(() => host.Entries.Count > 0);
        Assert.Equal("FormatException: lost", Assert.Single(host.Entries).Text);
    }

    [Fact]
    public void Log_listeners_run_on_the_main_thread_and_are_not_reentered()
    {
        using var host = new HeadlessHost();
        var received = new List<string>();
        Log.Written += entry =>
        {
            received.Add(entry.Text);
            Log.Error("from the listener");
            throw new InvalidOperationException("listener");
        };
        Log.Info("here");
        Assert.Equal(["here"], received);
        OnThread(() => Log.Error("there"));
        Assert.Single(received);
        host.Step();
        Assert.Equal(["here", "there"], received);
        Assert.Contains("ThreadTests", host.Entries.Single(entry => entry.Text == "there").StackTrace);
    }

    [Fact]
    public void The_log_goes_on_after_a_line_that_a_full_disk_has_refused()
    {
        (TextWriter output, TextWriter errors) = (Console.Out, Console.Error);
        var printed = new StringWriter();
        Console.SetOut(new FullDisk());
        Console.SetError(printed);
        try
        {
            using var printer = new LogPrinter();
            printer.Write(new(LogKind.Info, "lost", "", false));
            printer.Write(new(LogKind.Error, "printed", "", false));
        }
        finally
        {
            Console.SetOut(output);
            Console.SetError(errors);
        }

        Assert.Contains("Error: printed", printed.ToString());
    }

    [Fact]
    public void Thread_safe_APIs_stay_usable_after_shutdown()
    {
        new HeadlessHost(new() { Version = "7" }).Dispose();
        MainThread.Post(() => Assert.Fail("dropped"));
        Preferences.SetInt("late", 1);
        Assert.False(Preferences.Has("late"));
        Assert.Equal("7", App.Version);
        Assert.True((DateTime.UtcNow - Time.UtcNow).Duration() < TimeSpan.FromMinutes(1));
        Assert.Throws<InvalidOperationException>(() => Screen.Width);
    }

    // Uses a dedicated thread, because waiting for a task may inline it on the waiting thread.
    private static void OnThread(Action work)
    {
        var thread = new Thread(() => work());
        thread.Start();
        thread.Join();
    }

    private sealed class FullDisk : StringWriter
    {
        public override void WriteLine(string? value) => throw new IOException("No space left on device");
    }

    private sealed class Target : StageBehaviour
    {
        private void Receive(string text) => seen.Add(int.Parse(text));
    }
}
