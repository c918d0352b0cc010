using System.Runtime.CompilerServices;
using Engine.Application;
using Plugins.ORVKStageMailSDK;
using Services;
using Services.Mail;

namespace ClientKit.Tests.MailStore;

/// <summary>
/// Random calls of the player, changes on the service, and pushes and replies that are late, reordered, refused or damaged. Deleted mails must not
/// come back, and after the next login the player must see what the service holds.
/// </summary>
public sealed class StoreRandomCallTests : StoreFixture
{
    private const int Mails = 6, Rounds = 15, CallsPerRound = 6, Types = 3;

    private static readonly string[] commands =
    [
        "get-mail-time", "get-mail-init", UpdatedList, ContentList, "update-read-status", "update-del-status", "update-lock-status", "update-order-value",
    ];

    private readonly List<string> pushes = [];
    private readonly List<string> log = [];
    private readonly HashSet<string> deleted = [];
    private readonly HashSet<string> shown = [];
    private Random random = new();
    private int lastNumber, syncs;

    private int[] AllTypes => [.. Enumerable.Range(1, Types)];

    /// <summary>One to three mails. Those that the player sees may be gone, and so may all.</summary>
    private string[] SomeIds =>
    [
        .. Mailbox.Mails.Select(mail => mail.MailId).Concat(shown).DefaultIfEmpty("m1").Distinct().OrderBy(_ => random.Next()).Take(random.Next(1, 4)),
    ];

    [Theory]
    [MemberData(nameof(Seeds.Few), MemberType = typeof(Seeds))]
    public void The_player_ends_up_with_what_the_service_holds(int seed)
    {
        random = new Random(seed);
        Service.Pushed += (_, json) =>
        {
            lock (pushes)
                pushes.Add(json);
        };
        for (int i = 0; i < Mails; i++)
            Mailbox.Add(NewMail());
        StartStore(needContent: random.Next(2) == 0);
        Store.mHttpClient!.RetryPause = TimeSpan.FromMilliseconds(10);
        Game.OnCall = _ => CallBack();
        Log.Written += entry =>
        {
            if (entry.Text.Contains("InitMail start"))
                syncs++;
            else if (entry.Text.Contains("initOver()"))
                syncs--;
        };

        for (int round = 0; round < Rounds; round++)
        {
            for (int i = 0; i < CallsPerRound; i++)
                Act();
            int requests = commands.Sum(command => Requests(command).Count), wanted = random.Next(4);
            int frames = 0;
            Pump(() => ++frames > 20 || commands.Sum(command => Requests(command).Count) >= requests + wanted);
            Show();
        }

        Game.OnCall = null;
        foreach (string command in commands)
            Service.Traffic[command].ClearFaults();
        while (DeliverPush())
            Pump(() => true);
        Finish();
        Store.OnLoginSuccess();
        Finish();
        Assert.Equal(Expected(_ => true), Database.getMailInfosById([.. Database.getMailList().Select(mail => mail.mailId)])
            .Select(mail => Describe(mail, withContent: mail.contentId == "")).Order());
        CheckPages();
    }

    private static string Describe(MailRecord mail, bool withContent) =>
        $"{mail.MailId} {mail.Title} type {mail.MailType} read {mail.ReadStatus} lock {mail.IsLock} order {mail.Order} {(withContent ? mail.Content : "")}";

    private static string Describe(ORVKMailData mail, bool withContent) =>
        $"{mail.mailId} {mail.title} type {mail.mailType} read {mail.readStatus} lock {mail.isLock} order {mail.order} {(withContent ? mail.content : "")}";

    private IEnumerable<string> Expected(Func<MailRecord, bool> filter) =>
        Mailbox.Mails.Where(filter).Select(mail => Describe(mail, withContent: mail.ContentId == "")).Order();

    private MailRecord NewMail()
    {
        int number = ++lastNumber;
        bool isSeparate = random.Next(2) == 0;
        // Some mails are created together.
        long createTime = random.Next(3) == 0 && Mailbox.Mails is [var newest, ..] ? newest.CreateTime : 0;
        return new MailRecord
        {
            MailId = $"m{number}",
            Title = "first",
            MailType = random.Next(1, Types + 1),
            CreateTime = createTime,
            Order = (byte)(random.Next(8) == 0 ? 1 : 0),
            ContentId = isSeparate ? $"c{number}" : "",
            Content = $"text {number}",
        };
    }

    private void Act()
    {
        int action = random.Next(17);
        string[] ids = SomeIds;
        log.Add($"{action} {string.Join(',', ids)}");
        switch (action)
        {
            case 0:
                Service.Deliver(Role, NewMail());
                break;
            case 1:
                int version = ++lastNumber;
                Mailbox.Change(ids[0], mail => mail with { Title = $"title {version}", Content = $"text {version}", ContentId = mail.ContentId == "" ? "" : $"c{version}" });
                Service.PushUpdate(Role, ids);
                break;
            // Another device of the player.
            case 2 when random.Next(2) == 0:
                Mailbox.Change(ids[0], mail => mail with { ReadStatus = true });
                Service.PushUpdate(Role, ids[0]);
                break;
            case 2 when random.Next(2) == 0:
                Mailbox.Remove(ids[0]);
                break;
            case 3 or 4 or 5 or 6:
                DeliverPush();
                break;
            case 7 or 8:
                Disturb(Service.Traffic[commands[random.Next(commands.Length)]]);
                break;
            case 9:
                Array.ForEach(commands, command => Service.Traffic[command].ClearFaults());
                break;
            case 10 when random.Next(3) == 0:
                Store.OnLoginSuccess();
                break;
            case 11 when random.Next(5) == 0:
                Sdk.clearDBAndUpdate();
                break;
            default:
                Play(ids);
                break;
        }
    }

    private void Play(string[] ids)
    {
        int action = random.Next(9);
        log[^1] += $" plays {action}";
        switch (action)
        {
            case 0 or 1:
                Sdk.queryMailListBeforeTimeMarks(AllTypes, random.Next(1, 5), "", bGetTopOrderMail: random.Next(2) == 0);
                break;
            case 2:
                Sdk.queryLockedMailList(random.Next(1, 5));
                break;
            case 3:
                Sdk.queryMailDetailInfo(ids[0], 0);
                break;
            case 4:
                Store.markAsRead(random.Next(3), [1], ids);
                break;
            case 5:
                Store.DeleteMail(random.Next(8) == 0 ? 1 : 2, [1], ids, excludeUnread: false, excludeLocked: false, excludeReward: false);
                break;
            case 6 or 7:
                Store.lockMail(ids, isUnlock: random.Next(2) == 0);
                break;
            case 8:
                Sdk.UpdateMailOrder(ids.ToDictionary(id => id, _ => random.Next(-1, 3)));
                break;
        }
    }

    private void CallBack()
    {
        if (random.Next(4) == 0)
            Play(SomeIds);
        if (random.Next(8) == 0)
            throw new InvalidOperationException("The game's error.");
    }

    private void Disturb(Traffic traffic)
    {
        traffic.ClearFaults();
        switch (random.Next(9))
        {
            case 0:
                traffic.Hold();
                break;
            case 1:
                traffic.Answer = MailService.Refusal;
                break;
            case 2:
                traffic.Answer = """{"retCode":"succ","data":{"mail""";
                break;
            case 3:
                traffic.Cut = true;
                break;
            default:
                traffic.Hold(afterwards: true);
                break;
        }
    }

    private bool DeliverPush()
    {
        string push;
        lock (pushes)
        {
            if (pushes.Count == 0)
                return false;
            int index = random.Next(pushes.Count);
            push = pushes[index];
            // Some come twice.
            if (random.Next(5) > 0)
                pushes.RemoveAt(index);
        }

        PushToStore(push);
        return true;
    }

    /// <summary>Like <see cref="Mail.MailFixture.PumpUntil(Func{bool}, string)"/>, for an observer that throws.</summary>
    private void Pump(Func<bool> condition, [CallerArgumentExpression(nameof(condition))] string text = "") => Host.WaitUntil(
        () =>
        {
            Host.Step(0.06f);
            try
            {
                Sdk.notifyQueue();
            }
            catch (InvalidOperationException)
            {
                // The game's own error comes back to the game.
            }

            return condition();
        },
        text: text);

    /// <summary>Waits until the store has nothing left to do, skipping the pauses between its attempts.</summary>
    private void Finish()
    {
        int idleFrames = 0;
        Pump(() =>
        {
            Host.Step(2);
            bool isIdle = Store.mExecuteFunctionSet.Count == 0 && syncs == 0;
            idleFrames = isIdle ? idleFrames + 1 : 0;
            return idleFrames > 3;
        });
        Show();
    }

    /// <summary>Applies the notifications to what the player sees.</summary>
    private void Show()
    {
        foreach ((string method, object? argument) in Game.Calls)
        {
            IEnumerable<ORVKMailData> mails = argument switch
            {
                ORVKMailListInfo { mailList: { } lists } => lists.Values.SelectMany(list => list),
                ORVKMailLockList { mailList: { } locked } => locked,
                ORVKMailUpdateResult { mailList: { } updated } => updated,
                ORVKMailData detail => [detail],
                _ => [],
            };
            foreach (ORVKMailData mail in mails)
            {
                log.Add($"{method} {Describe(mail, withContent: false)}{(mail.isDel ? " deleted" : "")}");
                Assert.True(mail.isDel || !deleted.Contains(mail.mailId), $"{mail.mailId} came back.\n{string.Join('\n', log)}");
                if (mail.isDel && deleted.Add(mail.mailId))
                    shown.Remove(mail.mailId);
                else if (!mail.isDel)
                    shown.Add(mail.mailId);
            }
        }

        Game.Calls.Clear();
    }

    private void CheckPages()
    {
        Sdk.resetTimeMarks();
        var paged = new List<string>();
        int before;
        do
        {
            before = paged.Count;
            ORVKMailListInfo page = Result<ORVKMailListInfo>(Paged, () => Sdk.queryMailListBeforeTimeMarks(AllTypes, 4, "", bGetTopOrderMail: false));
            paged.AddRange(page.mailList!.Values.SelectMany(list => list).Select(mail => Describe(mail, withContent: mail.contentId == "")));
        }
        while (paged.Count > before);
        Assert.Equal(Expected(mail => mail.Order == 0), paged.Order());
    }
}
