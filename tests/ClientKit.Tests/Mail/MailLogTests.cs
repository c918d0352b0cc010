/*
 * Checks the mail log's ways out: the console, a file per user, the event log service and an event
 * for the UI. Lines wait in memory until handleStart begins a writer, and handleEnd has them in
 * the file by the time it returns, so the tests read files only after it or after destroyMailSDK.
 * Tests that call the log without an init find their file in the folder of user 0.
 */
using System.Globalization;
using System.Text;
using System.Text.Json.Nodes;
using Engine.Application;
using Plugins.ORVKStageMailSDK;
using Services;
using Services.Mail;

namespace ClientKit.Tests.Mail;

public sealed class MailLogTests : MailFixture
{
    private string Folder => Kit.Persistent + "/0s.mail.cache";

    /// <summary>
    /// The Assert.Single is a check in itself: a second file in the folder fails the test.
    /// </summary>
    private string LogFile => Assert.Single(Directory.GetFiles(Folder));

    [Fact]
    public void Lines_are_appended_to_one_file_in_a_culture_independent_format()
    {
        CultureInfo culture = CultureInfo.CurrentCulture;
        // Thai culture counts years in the Buddhist era (2025 is 2568) and the separator is set to
        // a dot, so a line formatted with the current culture would differ in both.
        CultureInfo.CurrentCulture = new CultureInfo("th-TH") { DateTimeFormat = { TimeSeparator = "." } };
        try
        {
            Host.UtcNow = new DateTime(2025, 3, 4, 23, 59, 58, 7, DateTimeKind.Local).ToUniversalTime();
            ORVKMailSDKLog.Log("early 狼 \ud800");
            ORVKMailSDKLog.handleStart();
            ORVKMailSDKLog.handleStart();
            ORVKMailSDKLog.handleEnd();
            // Three seconds carry the clock past midnight, to 00:00:01:007. The restarted writer
            // still appends to the file named after 4 March, and the lone surrogate of the first
            // line ends up as U+FFFD.
            Host.UtcNow += TimeSpan.FromSeconds(3);
            ORVKMailSDKLog.handleStart();
            ORVKMailSDKLog.LogError("next day");
            ORVKMailSDKLog.SetWriteFileLog(bWrite: false);
            ORVKMailSDKLog.LogWarning("console only");
            ORVKMailSDKLog.handleEnd();
        }
        finally
        {
            CultureInfo.CurrentCulture = culture;
        }

        Assert.Equal("MailSDKLog_20250304.txt", Path.GetFileName(LogFile));
        Assert.Equal("2025-03-04 23:59:58:007: early 狼 \ufffd\n2025-03-05 00:00:01:007: error next day\n",
            Encoding.UTF8.GetString(File.ReadAllBytes(LogFile)));
        Assert.Contains(Host.Entries, entry => entry is { Kind: LogKind.Warning, Text: "[orvkQeStageMailSDK]::2025-03-05 00:00:01:007: console only" });
    }

    [Fact]
    public void Only_the_newest_lines_wait_for_a_writer_but_a_running_writer_loses_none()
    {
        ORVKMailSDKLog.HandleDebugLogShow(bShow: false);
        // Without a writer 10000 lines are kept, so the oldest five, 0 to 4, are lost and the file
        // begins with "waiting 5". The 30000 lines logged while the writer runs are all kept,
        // which makes 40000.
        for (int i = 0; i < 10_005; i++)
            ORVKMailSDKLog.Log("waiting " + i);
        ORVKMailSDKLog.handleStart();
        Parallel.For(0, 30_000, i => ORVKMailSDKLog.Log("running"));
        ORVKMailSDKLog.handleEnd();

        string[] lines = File.ReadAllLines(LogFile);
        Assert.EndsWith("waiting 5", lines[0]);
        Assert.Equal(40_000, lines.Length);
    }

    [Fact]
    public void A_mail_that_comes_after_the_logout_is_not_in_the_next_players_log()
    {
        // The fixture turns forwarding off. It is needed here because the link still serves role
        // 42 after the destroy and passes the delivered mail on.
        Link.ForwardsPushes = true;
        Start();
        Sdk.destroyMailSDK();
        Service.Deliver(Role, new MailRecord { Title = "private" });
        Start(43);
        Sdk.destroyMailSDK();
        Assert.DoesNotContain("private", File.ReadAllText(Assert.Single(Directory.GetFiles(Kit.Persistent + "/43s.mail.cache", "MailSDKLog_*"))));
    }

    [Fact]
    public void A_file_error_ends_the_writer_without_reaching_the_caller()
    {
        // A file under the folder's name makes the writer fail on its own side. The test waits for
        // its exit line, then checks that handleEnd copes with a writer that is already gone.
        File.WriteAllText(Folder, "a file in place of the folder");
        ORVKMailSDKLog.handleStart();
        Host.WaitUntil(() => Logged("LogHandle-----exit"));
        Assert.True(Logged("ConfigManager PersistenceImpl:putPullAllVersion err:"));
        Assert.True(Logged("LogHandle-----e is:"));
        ORVKMailSDKLog.handleEnd();
    }

    [Fact]
    public void Rejected_event_log_entries_are_retried_and_a_held_one_does_not_block_the_destroy()
    {
        Traffic traffic = Kit.Services.EventLog.Traffic;
        // This answer counts as a rejection, so entries are sent again: at least four probes
        // arrive, but only two distinct ones. The plain Log line is not among them, as only the
        // error and the tagged entry are copied to the service.
        traffic.Answer = """{"message":"busy"}""";
        Link.Configuration["biSwitch"] = 1;
        MailStoreHost.Wanted = true;
        Init();
        ORVKMailSDKLog.Log("probe without a copy");
        ORVKMailSDKLog.LogError("probe");
        ORVKMailSDKLog.AddLogDot("own tag", new Dictionary<string, int> { ["probe"] = 1 });
        PumpUntil(() => Probes().Count >= 4);
        Assert.Equal([ORVKMailSDKLog.TAG_MAIL_ERROR + ": error probe", """own tag: {"probe":1}"""], Probes().Distinct());

        traffic.Hold();
        int answered = traffic.Calls.Count;
        // One call more than before the hold means that a request is now stuck. The destroy has to
        // return regardless and still write the last line to the file.
        PumpUntil(() => traffic.Calls.Count > answered);
        ORVKMailSDKLog.Log("last line");
        Sdk.destroyMailSDK();
        Assert.Contains("last line", File.ReadAllText(Assert.Single(Directory.GetFiles(Kit.Persistent + "/42s.mail.cache", "MailSDKLog_*"))));

        // Cuts the 23 characters of the timestamp from the front of each entry, so that the rest
        // can be compared with fixed text.
        List<string> Probes() =>
        [
            .. traffic.Calls.Select(call => JsonNode.Parse(call.Body)!["param"]!)
                .Select(entry => entry["mLogTag"] + ((string)entry["mLogInfo"]!)["yyyy-MM-dd HH:mm:ss:fff".Length..]).Where(text => text.Contains("probe")),
        ];
    }

    [Fact]
    public void Error_lines_are_dispatched_on_the_main_thread_while_the_ui_is_debugging()
    {
        _ = Sdk;
        var shown = new EventLog(CustomEventType.OnNotifyErrorLog);
        ORVKMailSDKLog.LogError("hidden");
        // The first error came before this flag and is never dispatched. The second is held back
        // until Host.Step runs a frame, so handlers don't run on the thread that logged it.
        MailController.getInstance().IsUIDebuging = true;
        Task.Run(() => ORVKMailSDKLog.LogError("shown")).Wait();
        Assert.Empty(shown.Data);
        Host.Step();
        Assert.EndsWith(": error shown", (string?)Assert.Single(shown.Data));
    }
}
