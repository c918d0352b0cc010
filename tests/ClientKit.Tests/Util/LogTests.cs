/*
 * Checks ORVKUtilSDKLog by what reaches the host's entries and the files under UtilSDKV2 in a
 * temporary folder. Each test starts a HeadlessHost on that folder, opens logs by name and writes
 * lines. Lines are queued and written later, so a test either disposes the host before it reads
 * the files or polls with WaitUntil.
 */
using System.Text.RegularExpressions;
using Engine.Application;
using Engine.Hosting;
using Plugins.OrvkUtilSDK;
using Level = Plugins.OrvkUtilSDK.ORVKUtilSDKLog.LogLevel;

namespace ClientKit.Tests.Util;

public sealed class LogTests : IDisposable
{
    /// <summary>
    /// xUnit creates an instance per test, so no test sees the files of another.
    /// </summary>
    private readonly string folder = Directory.CreateTempSubdirectory("quon-log-").FullName;

    /// <summary>
    /// Reads the folder anew at each access, which polling relies on, and is empty while the log
    /// hasn't created the folder.
    /// </summary>
    private string[] Files => Directory.Exists(folder + "/UtilSDKV2") ? Directory.GetFiles(folder + "/UtilSDKV2") : [];

    public void Dispose() => Directory.Delete(folder, recursive: true);

    [Fact]
    public void Lines_at_or_above_the_level_go_to_the_enabled_outputs()
    {
        using (var host = new HeadlessHost(new HostSettings { Persistent = folder }))
        {
            // This log has neither file nor console output, so its line must show up in neither
            // place.
            ORVKUtilSDKLog.OpenFileLog("silent", false);
            ORVKUtilSDKLog.Log("silent", "nowhere");
            ORVKUtilSDKLog.OpenFileLog("file", true);
            ORVKUtilSDKLog.Log("file", "first");
            // Raised only after "first" was logged, so that line stays while the Info line below
            // it is dropped.
            ORVKUtilSDKLog.SetLogLevel("file", Level.WARN);
            ORVKUtilSDKLog.Info("file", "T", "below the level");
            ORVKUtilSDKLog.Warn("file", "T", "second");
            ORVKUtilSDKLog.EnableConsoleLog("console", true);
            ORVKUtilSDKLog.Error("console", "T", new InvalidOperationException("third"));
            // Enabling the console a second time is what causes the warning checked as the second
            // entry.
            ORVKUtilSDKLog.EnableConsoleLog("console", true);

            Assert.Equal([LogKind.Error, LogKind.Warning], host.Entries.Select(entry => entry.Kind));
            Assert.Matches(@"^<color=red>\[console\]</color><color=green>\[T-\d{3,}\]</color><color=yellow>\[[\d:.]+\]</color>"
                + @"<color=cyan>\[T\]</color> .*third",
                host.Entries[0].Text);
            Assert.EndsWith(" is already open.", host.Entries[1].Text);
        }

        // Disposing the host has flushed all queued lines.
        string[] lines = File.ReadAllLines(Assert.Single(Files));
        Assert.Equal(2, lines.Length);
        Assert.Matches(@"^\[LOG\] \[file\] \[T-\d{3,}\] \[[\d:.]+\] first$", lines[0]);
        Assert.Matches(@"^\[WARN\] \[file\] \[T-\d{3,}\] \[[\d:.]+\] \[T\] second$", lines[1]);
    }

    [Fact]
    public void Starting_a_file_deletes_logs_older_than_a_week()
    {
        string logs = Directory.CreateDirectory(folder + "/UtilSDKV2").FullName;
        // Age counts in whole days: 191 hours are still 7 days and the file stays, while 192 hours
        // make 8 and it goes. Other.txt is far older but stays, so the name matters too.
        foreach (var (name, hours) in ((string, int)[])[("CommonLog_old.txt", 8 * 24), ("CommonLog_young.txt", 7 * 24 + 23), ("Other.txt", 99 * 24)])
        {
            File.WriteAllText($"{logs}/{name}", "");
            File.SetLastWriteTimeUtc($"{logs}/{name}", DateTime.UtcNow.AddHours(-hours));
        }

        using (new HeadlessHost(new HostSettings { Persistent = folder }))
        {
            // A limit of 0 doesn't delete everything: the file of 7 days survives this call.
            ORVKUtilSDKLog.SetLogDeleteDays(0);
            ORVKUtilSDKLog.OpenFileLog("p", true);
            ORVKUtilSDKLog.Log("p", "new");
        }

        // Leaves out the file that the new log has just started, whose name ends in __0.txt; the
        // count of 3 below includes it.
        Assert.Equal(["CommonLog_young.txt", "Other.txt"],
            Files.Select(file => Path.GetFileName(file)!).Where(name => !Regex.IsMatch(name, @"__0\.txt$")).Order());
        Assert.Equal(3, Files.Length);
    }

    [Fact]
    public void Lines_that_cannot_be_written_do_not_fill_the_memory()
    {
        // A char takes two bytes, so 20 lines of 1,048,576 characters would hold 40 MiB if they
        // stayed queued. The wait below ends once less than 10 MiB remain.
        const int lines = 20, length = 1 << 20;
        using var host = new HeadlessHost(new HostSettings { Persistent = folder });
        // A file under the folder's name makes it impossible to create the folder, so each write
        // fails.
        File.WriteAllText(folder + "/UtilSDKV2", "a file in place of the folder");
        ORVKUtilSDKLog.OpenFileLog("p", true);
        long before = GC.GetTotalMemory(forceFullCollection: true);
        for (int i = 0; i < lines; i++)
            ORVKUtilSDKLog.Log("p", new string('x', length));
        host.WaitUntil(() => GC.GetTotalMemory(forceFullCollection: true) < before + lines * length / 2);
        host.WaitUntil(() => host.Entries.Any(entry => entry.Text.Contains("can't be written")));
    }

    [Fact]
    public void A_full_file_is_followed_by_the_next_one_and_no_line_is_lost()
    {
        string megabyte = new('x', 1 << 20);
        using (var host = new HeadlessHost(new HostSettings { Persistent = folder }))
        {
            ORVKUtilSDKLog.OpenFileLog("p", true);
            for (int i = 0; i < 51; i++)
                ORVKUtilSDKLog.Log("p", megabyte);
            host.WaitUntil(() =>
            {
                // Runs at every poll, so short lines keep coming until the second file exists and
                // the long ones are on disk. With one long line missing, the sum would stay near
                // 50 MiB and the condition would not hold.
                ORVKUtilSDKLog.Log("p", "more");
                // The last long line may be the first of the new file, and Close would drop it.
                return Files.Length == 2 && Files.Sum(file => new FileInfo(file).Length) > 51L << 20;
            });
            ORVKUtilSDKLog.Close();
            ORVKUtilSDKLog.Log("p", "after the end");
        }

        Assert.Contains(Files, file => file.EndsWith("__1.txt"));
        string[] lines = [.. Files.SelectMany(File.ReadLines)];
        // A prefix precedes each message, so a complete long line is longer than the message
        // itself. Both files are searched because the place of the change isn't fixed.
        Assert.Equal(51, lines.Count(line => line.Length > megabyte.Length));
        Assert.DoesNotContain(lines, line => line.EndsWith("after the end", StringComparison.Ordinal));
    }
}
