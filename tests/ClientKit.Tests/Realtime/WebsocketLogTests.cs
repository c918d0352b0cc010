using Engine.Hosting;
using Plugins.ORVKStageWebSocketSDK;

namespace ClientKit.Tests.Realtime;

public sealed class WebsocketLogTests : IDisposable
{
    private readonly string folder = Directory.CreateTempSubdirectory("quon-log-").FullName;

    public void Dispose() => Directory.Delete(folder, recursive: true);

    [Theory]
    [InlineData(null, "WARN", "w e")]
    [InlineData(ELogLevel.NONE, "NONE", "l i w e")]
    [InlineData(ELogLevel.INFO, "INFO", "i w e")]
    [InlineData(ELogLevel.FATAL, "FATAL", "")]
    public void The_level_decides_what_reaches_the_file(ELogLevel? level, string name, string expected)
    {
        string[] lines = Written(() =>
        {
            if (level is { } chosen)
                ORVKWebsocketSDKLog.SetLogLevel(chosen);
            ORVKWebsocketSDKLog.Log("l");
            ORVKWebsocketSDKLog.Info("TAG", "i");
            ORVKWebsocketSDKLog.Warn("TAG", "w");
            ORVKWebsocketSDKLog.Error("e");
        });
        Assert.Equal(expected, string.Join(" ", lines.Select(line => line.Split(' ')[^1])));
        Assert.All(lines, line => Assert.Matches($@"^\[{name}\] \[T-\d{{3,}}\] \[\d\d:\d\d:\d\d(\.\d{{7}})?\] (\[TAG\] )?\w$", line));
    }

    [Fact]
    public void Lines_of_many_threads_share_one_file_and_none_comes_after_closing()
    {
        string[] lines = Written(() =>
        {
            Parallel.For(0, 8, thread =>
            {
                for (int i = 0; i < 100; i++)
                    ORVKWebsocketSDKLog.Error($"{thread} {i:D3}");
            });
            ORVKWebsocketSDKLog.Close();
            ORVKWebsocketSDKLog.Error("late");
        });
        Assert.Equal(800, lines.Length);
        Assert.All(lines.Select(line => line.Split(' ')).GroupBy(words => words[^2]), thread =>
            Assert.Equal(thread.Select(words => words[^1]).Order(), thread.Select(words => words[^1])));
    }

    // Disposing the host flushes the log file.
    private string[] Written(Action log)
    {
        using (var host = new HeadlessHost(new HostSettings { Persistent = folder }))
        {
            log();
            Assert.DoesNotContain(host.Entries, entry => !entry.Text.StartsWith("orvkWebsocketSDKLogPath:"));
        }

        string logs = Path.Combine(folder, "orvkWebsocketSdK");
        return Directory.Exists(logs) ? File.ReadAllLines(Assert.Single(Directory.GetFiles(logs, "WebsocketSdkLog_*__0.txt"))) : [];
    }
}
