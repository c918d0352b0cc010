using Plugins.ORVKStageMailSDK;
using Services.Mail;

namespace ClientKit.Tests.Mail;

/// <summary>
/// Random calls of a game that starts and ends the live client for several players while the mail service delays, refuses, cuts or answers nonsense,
/// and whose observers throw, call back in and change the player. Results reach only the start that asked, once, and commands work in the end.
/// </summary>
public sealed class MailRandomCallTests : MailFixture
{
    private const int Rounds = 50, CallsPerRound = 4, DeepestNesting = 3;

    private static readonly string[] commands =
        ["get-red-point", "get-mail-paging", "update-del-status", "update-read-status", "update-lock-status", "get-mail-content", "get-updated-mail-list"];

    private static readonly string[] nonsense = ["", "null", "<html>", "[]", "{}", """{"retCode":"succ","data":null}""", MailService.Refusal];

    private readonly List<string> violations = [];
    private readonly HashSet<string> answered = [];
    private readonly List<int> uploads = [];
    private Random random = new();
    private bool isCalm;
    private int start, lastMark, depth;

    [Theory]
    [MemberData(nameof(Seeds.Few), MemberType = typeof(Seeds))]
    public void Results_reach_only_the_start_that_asked_for_them(int seed)
    {
        random = new Random(seed);
        Link.Via = random.Next(2) == 0 ? FakeLink.Route.CallingThread : FakeLink.Route.OwnThread;
        Sdk.HandleDebugLogShow(bShow: false);
        Begin();
        for (int round = 0; round < Rounds; round++)
        {
            for (int i = 0; i < CallsPerRound; i++)
                Act();
            Host.StepUntil(() =>
            {
                Deliver();
                return random.Next(4) == 0;
            });
        }

        isCalm = true;
        foreach (string command in commands)
            Service.Traffic[command].ClearFaults();
        Kit.Services.Assets.Traffic.ClearFaults();
        if (!Sdk.IsInited())
            Begin();
        // Each command is dropped while an earlier one of its kind is on its way.
        string[] results = ["noQueryMailListResult", "onDeleteMailIds", "onMarkAsReadResult", "onLockMailResult", "onGetMailContentResult", "onGetMailData"];
        Game.Calls.Clear();
        Host.WaitUntil(() =>
        {
            for (int command = 0; command < results.Length; command++)
            {
                if (!Game.Methods.Contains(results[command]))
                    Send(command);
            }

            Host.Step(0.06f);
            Deliver();
            return results.All(Game.Methods.Contains) && uploads.TrueForAll(calls => calls > 0);
        });
        Assert.All(uploads, calls => Assert.Equal(1, calls));
        Assert.Empty(violations);
    }

    private void Act()
    {
        switch (random.Next(12))
        {
            case 0:
                Sdk.destroyMailSDK();
                break;
            case 1 or 2:
                Begin();
                break;
            case 3:
                Link.LogIn();
                break;
            case 4:
                Link.Push(NewMail($"start {start}"));
                break;
            case 5:
                Upload();
                break;
            case 6 or 7 or 8 or 9:
                Send(random.Next(6));
                break;
            default:
                (random.Next(8) == 0 ? Kit.Services.Assets.Traffic : Service.Traffic[commands[random.Next(commands.Length)]]).Disturb(random, nonsense);
                break;
        }
    }

    private void Begin()
    {
        if (Sdk.IsInited())
            return;
        int owner = ++start;
        CallRecorder observer = CallRecorder.Of<ORVKMailNotificationObserver>();
        observer.OnCall = method => Check(owner, method, observer.Calls[^1].Argument);
        Init(42 + random.Next(3), observer);
    }

    private void Send(int command)
    {
        string[] ids = ["m0"];
        switch (command)
        {
            case 0:
                Sdk.QueryMailList([1], needMailContent: false, 0, 1, 20, $"{start} {++lastMark}", filterLockMail: false);
                break;
            case 1:
                Sdk.deleteMailIds(ids);
                break;
            case 2:
                Sdk.markAsRead([1], ids);
                break;
            case 3:
                Sdk.lockMail(ids);
                break;
            case 4:
                Sdk.GetMailContent(ids);
                break;
            case 5:
                Sdk.GetMailData(ids);
                break;
        }
    }

    private void Upload()
    {
        int number = uploads.Count;
        uploads.Add(0);
        Sdk.UploadFileBytesForGame(random.Next(2) == 0 ? null : [1, 2, 3], "file", "purpose", _ =>
        {
            uploads[number]++;
            React();
        });
    }

    private void Deliver()
    {
        try
        {
            Sdk.notifyQueue();
        }
        catch (InvalidOperationException)
        {
            // The observer's own, which the SDK passes on.
        }
    }

    private void Check(int owner, string method, object? argument)
    {
        if (owner != start || !Sdk.IsInited())
            violations.Add($"{method} reaches the observer of start {owner}, now {start}");
        if (argument is SerializableConfig.ORVKQueryMailListInfo { mark: { } mark } && (!mark.StartsWith($"{owner} ") || !answered.Add(mark)))
            violations.Add($"Start {owner} gets the page {mark}");
        if (argument is ORVKMailUpdateResult { mailList: [{ mailId: { } id }] } && id != $"start {owner}")
            violations.Add($"Start {owner} gets the mail {id}");
        React();
    }

    private void React()
    {
        // An upload without data is answered at once.
        if (isCalm || depth == DeepestNesting)
            return;
        depth++;
        // The link's own thread would wait for the queue's lock, which this thread holds, and this thread for it.
        FakeLink.Route route = Link.Via;
        Link.Via = FakeLink.Route.CallingThread;
        try
        {
            switch (random.Next(6))
            {
                case 0:
                    throw new InvalidOperationException("the game's");
                case 1:
                    Sdk.destroyMailSDK();
                    Begin();
                    break;
                case 2:
                    Act();
                    Act();
                    Sdk.notifyQueue();
                    break;
            }
        }
        finally
        {
            Link.Via = route;
            depth--;
        }
    }
}
