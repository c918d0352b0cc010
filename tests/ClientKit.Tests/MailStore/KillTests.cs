using System.Diagnostics;
using Engine.Hosting;
using Engine.Native;
using Plugins.ORVKStageMailSDK;
using Services;

namespace ClientKit.Tests.MailStore;

/// <summary>Kills a child process that runs the store. MAIL_KILL_TRIALS=100 runs more trials than the suite's one per phase.</summary>
public sealed class KillTests
{
    private const long Role = 42;
    private const int LargeType = 2;
    private const string ChildVariable = "MAIL_KILL_CHILD";
    private const string PhaseFile = "/phase-";

    // The longest delay between the start of a phase and the kill: about the length of the phase.
    private static readonly (string Name, int Milliseconds)[] phases = [("migration", 120), ("sync", 500), ("contents", 300)];

    [Fact]
    public void A_killed_client_ends_with_the_whole_mailbox_at_its_next_start()
    {
        if (Environment.GetEnvironmentVariable(ChildVariable)?.Split('|') is [string childFolder, string address, string secret])
        {
            RunClient(childFolder, address, secret);
            return;
        }

        using LocalServices services = LocalServices.Start();
        string large = new('x', 2 << 20);
        Dictionary<string, string> expected = services.Mail.Mailbox(Role)
            .Fill(800, (mail, i) => i % 200 == 0 ? mail with { MailType = LargeType, ContentId = $"c{i}", Content = large + i } : mail)
            .ToDictionary(mail => mail.MailId, mail => mail.Content);
        int trials = int.TryParse(Environment.GetEnvironmentVariable("MAIL_KILL_TRIALS"), out int count) ? count : phases.Length;
        for (int trial = 0; trial < trials; trial++)
        {
            string folder = Directory.CreateTempSubdirectory("quon-kill-").FullName;
            try
            {
                string file = $"{folder}/{Role}s.mail.cache/MailSDKData.db";
                StoreFixture.WriteOldDatabase(file, version: 0);
                KillChild(folder, services, phases[trial % phases.Length]);

                List<ORVKMailData> stored = RunClient(folder, services.Address, services.Keys.ApiSecret);
                Assert.Equal(["ok"], StoreFixture.Sql(file, "pragma integrity_check"));
                Assert.Equal([$"{expected.Count}"], StoreFixture.Sql(file, "select count(*) from Mail"));
                Assert.Equal(expected.Count, stored.Count(mail => expected[mail.mailId] == mail.content));
                Assert.Equal(4, Directory.GetFiles($"{folder}/{Role}s.mail.cache/MailContentDir").Length);
            }
            finally
            {
                Directory.Delete(folder, recursive: true);
            }
        }
    }

    private static void KillChild(string folder, LocalServices services, (string Name, int Milliseconds) phase)
    {
        Type test = typeof(KillTests);
        var start = new ProcessStartInfo("dotnet", [test.Assembly.Location, "-class", test.FullName!]) { RedirectStandardOutput = true };
        start.Environment[ChildVariable] = $"{folder}|{services.Address}|{services.Keys.ApiSecret}";
        // A killed runtime would leave its diagnostics socket in the temporary folder.
        start.Environment["DOTNET_EnableDiagnostics"] = "0";
        start.Environment["TMPDIR"] = folder;
        using Process child = Process.Start(start)!;
        child.BeginOutputReadLine();
        try
        {
            string marker = folder + PhaseFile + phase.Name;
            SpinWait.SpinUntil(() => File.Exists(marker) || child.HasExited, TimeSpan.FromSeconds(60));
            Assert.True(File.Exists(marker), $"The child never reached the phase {phase.Name}.");
            child.WaitForExit(Random.Shared.Next(phase.Milliseconds));
        }
        finally
        {
            child.Kill();
            child.WaitForExit();
        }
    }

    /// <summary>Migrates, syncs and fetches the large contents, standing in for the link itself. Returns the stored mails.</summary>
    private static List<ORVKMailData> RunClient(string folder, string address, string secret)
    {
        using var host = new HeadlessHost(new HostSettings { Persistent = folder, Values = new Dictionary<string, string> { ["Kit.Host"] = address } });
        NativeSide.Register("com.pluv.platform.foudation.manager.FoundationSDKManager", () => new SilentLink());
        ORVKStageMailSDK sdk = ORVKStageMailSDK.Instance;
        MailController store = MailController.getInstance();
        MailStoreHost.Wanted = true;
        sdk.initMailSDK("quon", "device", 7, 2, Role, "", 0, 0, 0, ORVKLanguage.EN, "", new ORVKMailGameConfig { needContent = true },
            (ORVKMailNotificationObserver?)null, 0);
        ConfigManager.ParseMailConfig($$"""{"serverApiSecret":"{{secret}}","serverApiUrl":"{{address}}"}""");

        File.WriteAllText(folder + PhaseFile + "migration", "");
        store.InitConfigCallBack();
        File.WriteAllText(folder + PhaseFile + "sync", "");
        store.OnLoginSuccess();
        host.WaitUntil(store.GetInited);
        File.WriteAllText(folder + PhaseFile + "contents", "");
        sdk.queryMailListBeforeTimeMarks([LargeType], 10, "", bGetTopOrderMail: false);
        host.WaitUntil(() => store.mExecuteFunctionSet.Count == 0);
        return store.mDBManager!.getMailInfosById(store.mDBManager.getAllUnreadMailIdList(isUnread: true));
    }

    private sealed class SilentLink
    {
        public void registerSDKCallGameInstance(NativeProxy game)
        {
        }

        public string gameCallSdk(NativeObject? activity, string methodName, string paramJson) => "{}";
    }
}
