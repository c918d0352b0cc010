using System.Diagnostics;
using BenchmarkDotNet.Attributes;
using Engine.Hosting;
using Plugins.ORVKStageMailSDK;
using Plugins.ORVKWebSessionSDK;
using Services;
using HttpHelper = Plugins.OrvkUtilSDK.HttpHelper;

namespace Bench;

/// <summary>Base class that starts the live mail client against the local services, with the console log off.</summary>
[MemoryDiagnoser]
public abstract class MailClientBench
{
    private MailClient client = null!;

    protected static ORVKStageMailSDK Sdk => ORVKStageMailSDK.Instance;

    protected LocalServices Services { get; private set; } = null!;

    protected HeadlessHost Host { get; private set; } = null!;

    protected int Results => client.Results;

    [GlobalSetup]
    public void Start()
    {
        Services = LocalServices.Start();
        Host = new HeadlessHost(new HostSettings { Values = new Dictionary<string, string> { ["Kit.Host"] = Services.Address } });
        client = new MailClient();
        PumpUntil(() => Results == 2);
        Prepare();
    }

    [GlobalCleanup]
    public void End()
    {
        Report();
        Host.Dispose();
        Services.Dispose();
    }

    protected virtual void Prepare()
    {
    }

    /// <summary>Prints the figures that the summary has no column for.</summary>
    protected virtual void Report()
    {
    }

    protected void Init() => client.Init();

    /// <summary>Each frame is longer than the task queue's 50 ms, which therefore stay out of the measurement.</summary>
    protected void PumpUntil(Func<bool> condition)
    {
        while (!condition())
        {
            Host.Step(0.06f);
            Sdk.notifyQueue();
            Thread.Yield();
        }
    }
}

/// <summary>What the mail SDK costs the main thread in an idle frame and at a change of player.</summary>
public class MailFrameBench : MailClientBench
{
    [Benchmark]
    public void EmptyQueue() => Sdk.notifyQueue();

    [Benchmark]
    public void ChangeOfPlayer()
    {
        Sdk.destroyMailSDK();
        Init();
        Host.Step(0.06f);
    }
}

/// <summary>One log line while the file writer runs.</summary>
public class MailLogBench : MailClientBench
{
    private const int Lines = 10_000;

    [Params(false, true)]
    public bool Console { get; set; }

    // One batch per iteration: the headless host keeps every console line.
    [IterationSetup]
    public void SetSwitch() => Sdk.HandleDebugLogShow(Console);

    [Benchmark(OperationsPerInvoke = Lines)]
    public void Line()
    {
        for (int i = 0; i < Lines; i++)
            ORVKMailSDKLog.Log("enqueue notifyGameResetTimeMarks");
    }
}

/// <summary>
/// 1,000 pushes from the link's thread while the main thread delivers them, frame after frame without a pause. Prints the longest wait
/// of that thread for the queue's lock beside the longest <c>notifyQueue</c>, which holds the lock. A game's observer adds its own time to both.
/// </summary>
public class MailPushStormBench : MailClientBench
{
    private const int Pushes = 1000;
    private const string Push = """{"type":"mail","event":"mail-new","param":[{"mailId":"m0","title":"title","content":"content"}]}""";

    private readonly List<double> longestWaits = [], longestPasses = [];

    [Benchmark]
    public void Storm()
    {
        int expected = Results + Pushes;
        Task<double> link = Task.Run(PushAll);
        double longestPass = 0;
        while (Results < expected)
        {
            Host.Step();
            long start = Stopwatch.GetTimestamp();
            Sdk.notifyQueue();
            longestPass = Math.Max(longestPass, Stopwatch.GetElapsedTime(start).TotalMicroseconds);
        }

        longestWaits.Add(link.Result);
        longestPasses.Add(longestPass);
    }

    protected override void Report()
    {
        Print("wait of the link's thread for the queue's lock", longestWaits);
        Print("notifyQueue", longestPasses);

        static void Print(string what, List<double> storms) =>
            Console.WriteLine($"// Longest {what}: {storms.Order().ElementAt(storms.Count / 2):F1} µs in the median storm, {storms.Max():F1} µs at worst");
    }

    /// <summary>Returns the longest wait in microseconds.</summary>
    private static double PushAll()
    {
        ORVKStageMailSDK sdk = Sdk;
        double longest = 0;
        for (int i = 0; i < Pushes; i++)
        {
            ORVKWebSessionAPI.Instance.sdkCallGameAPI("recieveMailModuleDataCallback", Push);
            // An empty entry takes the same lock as a push, without the parsing, and is skipped at delivery.
            long start = Stopwatch.GetTimestamp();
            sdk.enqueue(null);
            longest = Math.Max(longest, Stopwatch.GetElapsedTime(start).TotalMicroseconds);
        }

        return longest;
    }
}

/// <summary>Ten different commands called in one frame, against ten bare posts in a row. The service gives all the same canned reply.</summary>
public class MailCommandBench : MailClientBench
{
    private static readonly string[] ids = ["m0"];
    private static readonly int[] types = [1];

    [Benchmark(Baseline = true)]
    public void BarePosts()
    {
        Task posts = PostTen();
        PumpUntil(() => posts.IsCompleted);
    }

    [Benchmark]
    public void Commands()
    {
        int expected = Results + 10;
        Sdk.QueryMailList(types, needMailContent: false, -1, 0, 20, "", filterLockMail: false);
        Sdk.QueryLockedMailList(needMailContent: false, 0, 20, 0, "");
        Sdk.sendMailV1(42, [43], null, "title", "content", 1, 1, "", 0, "", "");
        Sdk.DeleteMail(types, null);
        Sdk.deleteMailIds(ids);
        Sdk.markAsRead(types, ids);
        Sdk.lockMail(ids);
        Sdk.GetMailContent(ids);
        Sdk.GetMailData(ids);
        Sdk.GetMailStatisticInfo("poll");
        PumpUntil(() => Results == expected);
    }

    protected override void Prepare()
    {
        foreach (Traffic traffic in Services.Mail.Traffic.Values)
            traffic.Answer = """{"retCode":"succ","data":{}}""";
    }

    private async Task PostTen()
    {
        string url = Services.Address + "/mail-service-client/get-mail-paging?", query = new('q', 80), body = new('b', 250);
        for (int i = 0; i < 10; i++)
            await HttpHelper.PostAsync(url, query, body, HttpHelper.ContentType.Json, urls: null);
    }
}

/// <summary>The frames that parse and deliver a page of 200 mails of 10 KB, compared with its four JSON conversions alone.</summary>
public class MailPageBench : MailClientBench
{
    private const int WarmUpRounds = 30;

    private string reply = "";

    /// <summary>Sends the query and lets the reply arrive without running the frame that processes it.</summary>
    [IterationSetup(Target = nameof(ProcessReply))]
    public void Download()
    {
        Sdk.QueryMailList([1], needMailContent: true, -1, 0, 200, "", filterLockMail: false);
        PumpUntil(() => HttpHelper.CURR_HTTP_COUNT == 1);
        Thread.Sleep(100);
    }

    /// <summary>Sleeps as long as <see cref="Download"/>, so that both benchmarks start with equally cold CPU caches.</summary>
    [IterationSetup(Target = nameof(JsonSteps))]
    public void Pause() => Thread.Sleep(100);

    [Benchmark(Baseline = true)]
    public string JsonSteps()
    {
        var page = new SerializableConfig.ORVKQueryMailListInfo { mailList = MailJson.Read<MailResultNewList>(reply).data!.mailList };
        return MailJson.Write(MailJson.Read<SerializableConfig.ORVKQueryMailListInfo>(MailJson.Write(page)));
    }

    [Benchmark]
    public void ProcessReply()
    {
        int expected = Results + 1;
        PumpUntil(() => Results == expected);
    }

    protected override void Prepare()
    {
        List<ORVKMailData> mails = [.. Enumerable.Range(0, 200).Select(i => new ORVKMailData { mailId = $"m{i}", content = new string('c', 10_240) })];
        reply = MailJson.Write(new MailResultNewList { retCode = "succ", data = new() { mailList = mails } });
        Services.Mail.Traffic["get-mail-paging"].Answer = reply;
        for (int i = 0; i < WarmUpRounds; i++)
        {
            Download();
            ProcessReply();
        }
    }
}
