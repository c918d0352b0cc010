using System.Runtime.CompilerServices;
using Engine.Application;
using Engine.Hosting;
using Plugins.ORVKStageMailSDK;
using Services;
using Services.Mail;

namespace ClientKit.Tests.Mail;

/// <summary>Base of the live mail client's tests: a host, the local services, a fake link and a recording observer.</summary>
public abstract class MailFixture : IDisposable
{
    protected const long Role = 42;

    protected MailFixture()
    {
        Link = new FakeLink(Kit.Services) { ForwardsPushes = false };
    }

    internal Kit Kit { get; } = new();

    internal FakeLink Link { get; }

    /// <summary>The observer of the last <see cref="Init"/>.</summary>
    internal CallRecorder Game { get; private set; } = null!;

    protected static ORVKStageMailSDK Sdk => ORVKStageMailSDK.Instance;

    protected HeadlessHost Host => Kit.Host;

    protected MailService Service => Kit.Services.Mail;

    /// <summary>The mail log's error lines on the console.</summary>
    protected List<string> Errors =>
        [.. Host.Entries.Where(entry => entry.Kind == LogKind.Error && entry.Text.StartsWith("[orvk")).Select(entry => entry.Text)];

    public void Dispose()
    {
        Kit.Dispose();
        GC.SuppressFinalize(this);
    }

    internal CallRecorder Init(long roleId = Role, CallRecorder? observer = null, ORVKMailGameConfig? config = null)
    {
        Game = observer ?? CallRecorder.Of<ORVKMailNotificationObserver>();
        if (Game is ORVKMailNotificationJsonObserver text)
            Sdk.initMailSDK("quon", "device", 7, 2, roleId, "wolves", 3, 4, 5, ORVKLanguage.ZH_TW, "extra", config, text, 1);
        else
            Sdk.initMailSDK("quon", "device", 7, 2, roleId, "wolves", 3, 4, 5, ORVKLanguage.ZH_TW, "extra", config, (ORVKMailNotificationObserver)Game, 1);
        return Game;
    }

    /// <summary>Initialises, waits for the end of start-up and forgets its notifications.</summary>
    internal void Start(long roleId = Role, CallRecorder? observer = null)
    {
        Init(roleId, observer);
        PumpUntil("notifyFinishMailSDKInit");
        Game.Calls.Clear();
    }

    protected static string NewMail(string id) => $$"""{"type":"mail","event":"mail-new","param":[{"mailId":"{{id}}"}]}""";

    /// <summary>Steps frames, long enough to skip the task queue's 50 ms, and drains the notification queue until the condition holds.</summary>
    protected void PumpUntil(Func<bool> condition, [CallerArgumentExpression(nameof(condition))] string text = "") => Host.WaitUntil(
        () =>
        {
            Host.Step(0.06f);
            Sdk.notifyQueue();
            return condition();
        },
        text: text);

    protected void PumpUntil(string method, int calls = 1) =>
        PumpUntil(() => Game.Methods.Count(name => name == method) >= calls, $"{calls} × {method}");

    /// <summary>Waits until every command queued so far has ended, by queueing a start-up request behind them.</summary>
    protected void Drain()
    {
        var finished = new EventLog(CustomEventType.OnTifySDKInitFinish);
        Link.LogIn();
        PumpUntil(() => finished.Data.Count > 0);
        CustomEventManager.GetInstance().RemoveEventListener(finished);
        Game.Calls.RemoveAll(call => call.Method == "notifyStartMailSDKInit");
    }

    protected IReadOnlyList<Call> Requests(string command) => Service.Traffic[command].Calls;

    protected bool Logged(string text) => Host.Entries.Any(entry => entry.Text.Contains(text));

    /// <summary>Collects the data of one event of <see cref="CustomEventManager"/>.</summary>
    protected sealed class EventLog : IEventHandler
    {
        public EventLog(string type) => CustomEventManager.GetInstance().AddEventListener(type, this);

        public List<object?> Data { get; } = [];

        public void OnEvent(string type, object? data) => Data.Add(data);
    }
}
