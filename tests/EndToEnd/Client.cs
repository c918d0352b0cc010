using System.Diagnostics;
using System.Text;

namespace EndToEnd;

/// <summary>A running client process and its captured output.</summary>
internal sealed class Client : IDisposable
{
    // Far more than any start takes: only a client that hangs needs it.
    private static readonly TimeSpan timeout = TimeSpan.FromMinutes(5);

    private readonly Process process;
    private readonly StringBuilder log = new();
    private readonly Task reading;
    private readonly Lock gate = new();
    private (string Line, int Times, TaskCompletionSource Found)? awaited;

    public Client(ProcessStartInfo start)
    {
        start.RedirectStandardOutput = start.RedirectStandardError = true;
        process = Process.Start(start)!;
        reading = Task.WhenAll(Reading(process.StandardOutput), Reading(process.StandardError));
    }

    public string Log
    {
        get
        {
            lock (gate)
                return log.ToString();
        }
    }

    public int ExitCode => process.ExitCode;

    public bool ReachedGame => process.ExitCode == 0;

    /// <summary>The text of the dialog at which the client stopped; empty when there was none.</summary>
    public string Question => process.ExitCode == 3 ? Log[Log.IndexOf("The player is asked: ", StringComparison.Ordinal)..] : "";

    public void WaitForEnd()
    {
        Assert.True(reading.Wait(timeout), "The client doesn't end:\n" + Log);
        process.WaitForExit();
    }

    /// <summary>Waits until the log holds a text the given number of times.</summary>
    public void WaitFor(string text, int times = 1)
    {
        var found = new TaskCompletionSource(TaskCreationOptions.RunContinuationsAsynchronously);
        lock (gate)
        {
            if (log.ToString().AsSpan().Count(text) >= times)
                return;
            awaited = (text, times, found);
        }

        Assert.True(Task.WhenAny(found.Task, reading).Wait(timeout) && found.Task.IsCompleted, $"The log never says \"{text}\":\n{Log}");
    }

    /// <summary>Sends SIGTERM.</summary>
    public void Terminate()
    {
        using Process kill = Process.Start("sh", ["-c", $"kill {process.Id}"]);
        kill.WaitForExit();
    }

    public void Dispose()
    {
        process.Kill(entireProcessTree: true);
        reading.Wait();
        process.Dispose();
    }

    // Dedicated threads: the local services need the thread pool.
    private Task Reading(StreamReader output) => Task.Factory.StartNew(() => Read(output), TaskCreationOptions.LongRunning);

    private void Read(StreamReader output)
    {
        while (output.ReadLine() is { } line)
        {
            lock (gate)
            {
                log.AppendLine(line);
                if (awaited is { } wanted && line.Contains(wanted.Line) && log.ToString().AsSpan().Count(wanted.Line) >= wanted.Times)
                    wanted.Found.TrySetResult();
            }
        }
    }
}
