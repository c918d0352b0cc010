using System.Diagnostics;
using Engine.Hosting;
using Engine.Native;
using Plugins.ORVKStageMailSDK;
using Services;

namespace ClientKit.Tests.MailStore;

/// <summary>Kills a child process that runs the store. A round is one kill per phase; MAIL_KILL_ROUNDS=34 makes it a hundred kills.</summary>
public sealed class KillTests
{
    private const long Role = 42;
    private const int LargeType = 2;
    private const string ChildVariable = "MAIL_KILL_CHILD";
    private const string PhaseFile = "/phase-";

    // The longest delay between the start of a phase and the kill: about the length of the phase.
    private static readonly (string Name, int Milliseconds)[] phases = [("migration", 120), ("sync", 500), ("contents", 300)];

    [Fact]
    public async Task A_killed_client_ends_with_the_whole_mailbox_at_its_next_start()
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
        int rounds = int.TryParse(Environment.GetEnvironmentVariable("MAIL_KILL_ROUNDS"), out int count) ? count : 1;
        for (int round = 0; round < rounds; round++)
        {
            string[] folders = Array.ConvertAll(phases, _ => Directory.CreateTempSubdirectory("quon-kill-").FullName);
            try
            {
                // The children run side by side, as most of their time is start-up. The restarts can't: a process has one host at a time.
                await Task.WhenAll(folders.Zip(phases, (folder, phase) =>
                    Task.Factory.StartNew(() => KillChild(folder, services, phase), TaskCreationOptions.LongRunning)));
                Array.ForEach(folders, folder => AssertRecovers(folder, services, expected));
            }
            finally
            {
                Array.ForEach(folders, folder => Directory.Delete(folder, recursive: true));
            }
        }
    }

    private static string DatabaseFile(string folder) => $"{folder}/{Role}s.mail.cache/MailSDKData.db";

    private static void AssertRecovers(string folder, LocalServices services, Dictionary<string, string> expected)
    {
        List<ORVKMailData> stored = RunClient(folder, services.Address, services.Keys.ApiSecret);
        Assert.Equal(["ok"], StoreFixture.Sql(DatabaseFile(folder), "pragma integrity_check"));
        Assert.Equal([$"{expected.Count}"], StoreFixture.Sql(DatabaseFile(folder), "select count(*) from Mail"));
        Assert.Equal(expected.Count, stored.Count(mail => expected[mail.mailId] == mail.content));
        Assert.Equal(4, Directory.GetFiles($"{folder}/{Role}s.mail.cache/MailContentDir").Length);
    }

    private static void KillChild(string folder, LocalServices services, (string Name, int Milliseconds) phase)
    {
        StoreFixture.WriteOldDatabase(DatabaseFile(folder), version: 0);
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
            SpinWait.SpinUntil(() => File.Exists(marker) || child.HasExited, TimeSpan.FromSeconds(Waiting.Timeout));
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
