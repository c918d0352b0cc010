using BenchmarkDotNet.Attributes;
using Engine.Hosting;
using Plugins.ORVKCommonDataSDK;
using Plugins.OrvkUtilSDK;

namespace Bench;

/// <summary>Lookups among 10,000 stored users, as a chat screen makes them in one frame, and a log line below the minimum level.</summary>
[MemoryDiagnoser]
public class UserStoreBench
{
    private readonly List<string> shown = [.. Enumerable.Range(0, 100).Select(i => (i * 97).ToString())];
    private readonly List<UserInfo> others = [.. Users(20_000, 1000)];
    private HeadlessHost host = null!;

    [GlobalSetup]
    public void Fill()
    {
        host = new HeadlessHost();
        CommonDataSDK.Init("bench", "device", "1", 1, 0, 0);
        CommonDataDBManager.Instance.ReplaceOrInsertUserInfos([.. Users(0, 10_000)]);
        ORVKUtilSDKLog.SetLogLevel("quiet", ORVKUtilSDKLog.LogLevel.ERROR);
    }

    [GlobalCleanup]
    public void End() => host.Dispose();

    [Benchmark]
    public int ListOfAHundred() => CommonUserManager.Instance.GetUserInfoByIds(shown).Count;

    [Benchmark]
    public int WriteAThousand() => CommonDataDBManager.Instance.ReplaceOrInsertUserInfos(others);

    /// <summary>Looks up the list just after a batch write has started, so the lookup waits for the whole write.</summary>
    [Benchmark]
    public int ListOfAHundredWhileAThousandAreWritten()
    {
        using var begun = new ManualResetEventSlim();
        Task write = Task.Run(() =>
        {
            begun.Set();
            CommonDataDBManager.Instance.ReplaceOrInsertUserInfos(others);
        });
        begun.Wait();
        int found = CommonUserManager.Instance.GetUserInfoByIds(shown).Count;
        write.Wait();
        return found;
    }

    [Benchmark]
    public void DroppedLogLine() => ORVKUtilSDKLog.Log("quiet", "tag", "text");

    private static IEnumerable<UserInfo> Users(int first, int count) => Enumerable.Range(first, count).Select(i => new UserInfo(i.ToString())
    {
        userName = "Player " + i,
        headPicUrl = "https://content.example/heads/" + i,
        allianceShortName = "ABC",
        lastUpdateTime = 1,
    });
}
