/*
 * Drives the client with a seeded stream of random actions for ten runs and ends each run with
 * Kit.Restart, wherever its work happens to stand. Act makes one random move and hands its
 * callbacks the number of the current run. React compares that number with the run in which it is
 * called, notes a violation, and may call Act again or throw. Each user record that Act writes is
 * also noted in written, which the test finally compares with the database of each player before
 * it searches the log for unexpected exceptions.
 */
using ClientKit.Tests.Mail;
using Engine.Application;
using Plugins.ORVKCommonDataSDK;
using Plugins.ORVKStageWebSocketSDK;
using Services;
using Services.Gateway;

namespace ClientKit.Tests;

/// <summary>
/// Clients that end while players log in, requests are on their way and callbacks call back in. No callback reaches a later run, and what was
/// written before the end is there after it.
/// </summary>
public sealed class RandomEndTests : MailFixture
{
    private const int Runs = 10, MaxFrames = 12, CallsPerFrame = 4, Records = 4;

    private static readonly string[] players = ["42", "43", "44"];

    /// <summary>
    /// Holds the last value per player and record id, as the database should after the same writes.
    /// </summary>
    private readonly Dictionary<(string Player, string Id), string> written = [];
    private readonly List<string> violations = [];
    private Random random = new();
    private bool isLoggedIn;
    private int run, lastNumber, depth;

    [Theory]
    [MemberData(nameof(Seeds.Few), MemberType = typeof(Seeds))]
    public void Nothing_reaches_a_later_run_and_what_was_written_is_kept(int seed)
    {
        random = new Random(seed);
        for (; run < Runs; run++)
        {
            for (int frames = random.Next(MaxFrames); frames > 0; frames--)
            {
                for (int i = 0; i < CallsPerFrame; i++)
                    Act();
                // Stepping ends at random, so requests and callbacks can still be open when the
                // next actions or the restart come.
                Host.StepUntil(() => random.Next(3) == 0);
            }

            // The run number rises only after the restart, so a callback that comes during it
            // still counts for the run that is ending.
            Kit.Restart();
            isLoggedIn = false;
            _ = new FakeLink(Kit.Services) { ForwardsPushes = false };
        }

        foreach (Traffic traffic in (Traffic[])[Kit.Services.Configuration.Traffic, Kit.Services.Users.Traffic, Service.Traffic["get-mail-paging"]])
            traffic.ClearFaults();
        Start();
        Sdk.QueryMailList([1], needMailContent: false, 0, 1, 20, "last", filterLockMail: false);
        PumpUntil("noQueryMailListResult");
        Sdk.destroyMailSDK();
        foreach (string player in players)
        {
            CommonDataSDK.Destroy();
            Kit.Init(player);
            // Other users may share the database, so only ids that start with "record" are
            // compared, without regard to order.
            Assert.Equal(written.Where(record => record.Key.Player == player).Select(record => $"{record.Key.Id}: {record.Value}").Order(),
                CommonDataDBManager.Instance.GetAllUsers().Where(user => user.userId!.StartsWith("record")).Select(user => $"{user.userId}: {user.userName}").Order());
        }

        Assert.Contains("server", Kit.Load());
        Assert.Empty(violations);
        // Exceptions that React throws on purpose carry the text "the game's" and are left out;
        // another exception in the log fails the test.
        Assert.Equal([], Kit.Log.Where(line => line.Split(' ')[0].EndsWith("Exception:") && !line.Contains("the game's")).Distinct());
    }

    private void Act()
    {
        // The callbacks need this copy: had they read the field, it would match itself in every
        // run.
        int owner = run;
        switch (random.Next(12))
        {
            case 0 or 1:
                CommonDataSDK.Destroy();
                isLoggedIn = true;
                Kit.Init(players[random.Next(players.Length)]);
                break;
            case 2 or 3:
                CommonDataSDK.InitConfig(() => React(owner), _ => React(owner), _ => React(owner), () => React(owner), 0);
                break;
            // Without a logged-in player there is no user to write for, and the draw goes to the
            // default case, which disturbs the configuration service.
            case 4 or 5 when isLoggedIn:
                string id = "record " + random.Next(Records);
                written[(CommonDataSDK.UserId!, id)] = $"{++lastNumber}";
                var user = new UserInfo(id) { userName = $"{lastNumber}" };
                if (random.Next(2) == 0)
                    CommonDataDBManager.Instance.ReplaceOrInsertUserInfoAsync(user).Forget();
                else
                    CommonDataDBManager.Instance.ReplaceOrInsertUserInfosAsync([user]);
                break;
            case 6:
                CommonUserManager.Instance.GetUserInfoByIds(["77", "gone"]);
                CommonDataDBManager.Instance.GetUserDataAsync("77", _ => React(owner));
                break;
            case 7:
                if (Sdk.IsInited())
                    break;
                CallRecorder observer = CallRecorder.Of<Plugins.ORVKStageMailSDK.ORVKMailNotificationObserver>();
                observer.OnCall = _ => React(owner);
                Init(42 + random.Next(3), observer);
                break;
            case 8:
                Sdk.QueryMailList([1], needMailContent: false, 0, 1, 20, "page", filterLockMail: false);
                Sdk.UploadFileBytesForGame([1, 2, 3], "file", "purpose", _ => React(owner));
                break;
            case 9:
                // An exception thrown by React can come out of the queue here and must not end the
                // test.
                Record.Exception(Sdk.notifyQueue);
                break;
            case 10:
                DomainConfigV2.SetWebsocketUrl(Kit.Services.Address.Replace("http", "ws") + GatewayService.Path);
                SessionManager.Instance.Connect(null, "app", players[random.Next(players.Length)], 7,
                    () => React(owner), () => React(owner), () => React(owner), () => React(owner), () => React(owner));
                SessionManager.Instance.SendAsync("text");
                break;
            default:
                Kit.Services.Configuration.Traffic.Disturb(random, ["", "null"]);
                break;
        }
    }

    private void React(int owner)
    {
        if (owner != run)
            violations.Add($"A callback of run {owner} comes in run {run}.");
        // Callbacks that come while React is already at work are checked for their run but start
        // nothing, which keeps Act and React from calling each other without end.
        if (depth > 0)
            return;
        depth++;
        try
        {
            if (random.Next(3) == 0)
                Act();
            if (random.Next(4) == 0)
                throw new InvalidOperationException("the game's");
        }
        finally
        {
            depth--;
        }
    }
}
