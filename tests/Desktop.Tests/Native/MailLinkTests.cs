using System.Runtime.CompilerServices;
using System.Text.Json.Nodes;
using Desktop.Native;
using Engine.Application;
using Engine.Hosting;
using Package.Runtime.MiniRunTime;
using Plugins.ORVKStageMailSDK;
using Plugins.ORVKStageSDK.MailMessage;
using Plugins.ORVKWebSessionSDK;
using Services;
using Services.Mail;

namespace Desktop.Tests.Native;

/// <summary>Tests the mail clients over the desktop gateway connection, against the local services.</summary>
public sealed class MailLinkTests : IDisposable
{
    private readonly LocalServices services = LocalServices.Start();
    private readonly HeadlessHost host;

    public MailLinkTests()
    {
        host = new HeadlessHost(new HostSettings
        {
            Values = new Dictionary<string, string> { ["Kit.Host"] = services.Address, ["Kit.RetrySeconds"] = "0.02" },
        });
        NativeClasses.Register();
    }

    private static ORVKStageMailSDK Sdk => ORVKStageMailSDK.Instance;

    public void Dispose()
    {
        host.Dispose();
        services.Dispose();
    }

    [Fact]
    public void A_player_pages_sends_and_gets_pushes_also_after_a_cut_connection()
    {
        services.Mail.Mailbox(42).Fill(3);
        CallRecorder game = Start(42);
        Sdk.QueryMailList([1], needMailContent: true, -1, 0, 2, "first", filterLockMail: false);
        Sdk.sendMailV1(42, [42], null, "狼", "content", 1, 1, "", 0, "", "");
        PumpUntil(() => game.Methods.Contains("notifyGameSendMail") && Pushed(game).Any(mail => mail is { title: "狼", mIsSendBoxMail: false }));
        Assert.Equal(["m2", "m1"], game.Arguments<SerializableConfig.ORVKQueryMailListInfo>("noQueryMailListResult")[0].mailList!.Select(mail => mail.mailId));

        services.Gateway.Sessions[0].Cut();
        PumpUntil(() => game.Methods.Count(method => method == "notifyStartMailSDKInit") == 2);
        services.Mail.Deliver(42, new MailRecord { MailId = "after the cut" });
        PumpUntil(() => Pushed(game).Any(mail => mail.mailId == "after the cut"));
        PumpUntil(() => game.Arguments<ORVKMailUnreadInfo>("onRedPointCountMail").Exists(counts => counts.unreadCount == 5));
        Assert.DoesNotContain(host.Entries, entry => entry.Kind is LogKind.Error or LogKind.Exception || entry.Text.Contains(services.Keys.ApiSecret));
    }

    [Fact]
    public void The_local_store_syncs_takes_pushes_catches_up_after_a_cut_connection_and_changes_role()
    {
        MailController store = MailController.getInstance();
        MailStoreHost.Wanted = true;
        ConfigManager.mGameConfig.needContent = true;
        services.Mail.Mailbox(42).Fill(2, (mail, i) => mail with { ContentId = $"c{i}" });
        services.Mail.Mailbox(7).Add(new MailRecord { MailId = "own", Content = "for 7" });
        CallRecorder game = Init(42);
        Assert.Equal(["Content 1", "Content 0"], FirstPage());

        // Only the store adds the content to a pushed mail.
        services.Mail.Deliver(42, new MailRecord { MailId = "pushed", ContentId = "c", Content = "狼" });
        PumpUntil(() => Pushed(game).Any(mail => mail.content == "狼"));

        services.Mail.Mailbox(42).Remove("m0");
        services.Mail.Mailbox(42).Add(new MailRecord { MailId = "missed", Content = "while offline" });
        PumpUntil(() => services.Gateway.Sessions.Count == 1);
        services.Gateway.Sessions[0].Cut();
        PumpUntil(() => Pushed(game).Any(mail => mail.mailId == "missed"));
        Assert.Equal(["while offline", "狼", "Content 1"], FirstPage());

        Sdk.destroyMailSDK();
        game = Init(7);
        Assert.Equal(["for 7"], FirstPage());
        Assert.Empty(Pushed(game));

        IEnumerable<string> FirstPage()
        {
            const string Paged = "notifyGameMailListBeforeTimeMarks";
            PumpUntil(store.GetInited);
            game.Calls.RemoveAll(call => call.Method == Paged);
            Sdk.resetTimeMarks();
            Sdk.queryMailListBeforeTimeMarks([1], 9, "", bGetTopOrderMail: false);
            PumpUntil(() => game.Methods.Contains(Paged));
            return game.Arguments<ORVKMailListInfo>(Paged)[0].mailList![1].Select(mail => mail.content);
        }
    }

    [Fact]
    public void Members_that_common_data_lacks_keep_the_mail_sections_values()
    {
        services.Configuration.Change = data =>
        {
            data["commondata"]!.AsObject().Remove("serverApiSecret");
            data["commondata"]!.AsObject().Remove("serverApiUrl");
            data["mail"]!["serverApiSecret"] = services.Keys.ApiSecret;
        };
        Start(42);
        Assert.Equal(services.Keys.ApiSecret, ConfigManager.getConfig().GetServerApiSecret());
        Assert.Equal(services.Address, ConfigManager.getConfig().getServerApiUrl());
    }

    [Theory]
    [InlineData("123456", "123456")]
    [InlineData("\"\"", "own")]
    public void A_numeric_or_empty_secret_in_common_data_does_not_break_the_link(string json, string secret)
    {
        services.Configuration.Change = data =>
        {
            data["commondata"]!["serverApiSecret"] = JsonNode.Parse(json);
            data["mail"]!["serverApiSecret"] = "own";
        };
        Start(42);
        Assert.Equal(secret, ConfigManager.getConfig().GetServerApiSecret());
    }

    [Fact]
    public void Registering_a_new_receiver_closes_the_previous_players_connection()
    {
        Start(42);
        ORVKWebSessionAPI.Instance.registerSDKCallGameInstance(new WebSessionSdkCallGameAPI());
        host.WaitUntil(() => services.Gateway.Sessions.Count == 0);
    }

    [Fact]
    public void A_hundred_changes_of_player_leak_no_result_mark_loop_or_connection()
    {
        const int Players = 100;
        Traffic pages = services.Mail.Traffic["get-mail-paging"];
        var games = new List<CallRecorder>();
        // Each player leaves with a page request in flight; the server holds all responses until the last player has sent one.
        pages.Hold();
        for (int role = 1; role <= Players; role++)
        {
            services.Mail.Mailbox(role).Fill(1);
            Sdk.destroyMailSDK();
            games.Add(Init(role));
            PumpUntil(() => MailControllerMini.getInstance().isInited && LoopsEnded() == role - 1);

            Sdk.QueryMailList([1], needMailContent: false, -1, 0, 1, role.ToString(), filterLockMail: false);
            PumpUntil(() => pages.Calls.Count == role);
            for (int i = 0; i < 30; i++)
            {
                services.Mail.PushUpdate(role, "m0");
                services.Gateway.PushMail(role.ToString(), $$"""{"type":"mail","event":"mail-new","param":[{"toRoleId":{{role}}}]}""");
            }
        }

        pages.Release();
        CallRecorder last = games[^1];
        PumpUntil(() => Pushed(last).Count() > 30 && last.Methods.Contains("noQueryMailListResult") && services.Gateway.Sessions.Count == 1);
        Assert.Equal("100", Assert.Single(games.SelectMany(game => game.Arguments<SerializableConfig.ORVKQueryMailListInfo>("noQueryMailListResult"))).mark);
        Assert.All(games, (game, i) => Assert.All(Pushed(game), mail => Assert.Equal(i + 1, mail.toRoleId)));
        Assert.Equal(Players - 1, host.Entries.Count(entry => entry.Text.EndsWith("LogHandle-----exit")));

        int LoopsEnded() => host.Entries.Count(entry => entry.Text.EndsWith("HandleTaskFuncAsync-----exit", StringComparison.Ordinal));
    }

    private static IEnumerable<ORVKMailData> Pushed(CallRecorder game) =>
        game.Arguments<ORVKMailUpdateResult>("notifyMailUpdate").SelectMany(update => update.mailList!);

    private static CallRecorder Init(long roleId)
    {
        CallRecorder game = CallRecorder.Of<ORVKMailNotificationObserver>();
        Sdk.initMailSDK("quon", "device", 7, 0, roleId, "", 0, 0, 0, ORVKLanguage.EN, "", null, (ORVKMailNotificationObserver)game, 0);
        return game;
    }

    private CallRecorder Start(long roleId)
    {
        CallRecorder game = Init(roleId);
        PumpUntil(() => game.Methods.Contains("notifyFinishMailSDKInit"));
        return game;
    }

    private void PumpUntil(Func<bool> condition, [CallerArgumentExpression(nameof(condition))] string text = "") => host.WaitUntil(
        () =>
        {
            host.Step(0.06f);
            Sdk.notifyQueue();
            return condition();
        },
        text: text);
}
