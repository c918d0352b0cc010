using Engine.Application;
using Engine.Assets;
using Engine.Scene;
using Engine.Tests.Web;
using QUON.Common;
using QUON.HotUpdate;

namespace Client.Tests.Startup;

/// <summary>Starts and updates against services that fail in random ways, while the game calls in.</summary>
public sealed class RandomStartTests : IDisposable
{
    private const int Versions = 3, Starts = 5;

    private static readonly string[] blockable = ["device.id", "preferences.json.new", "Sandbox", "Sandbox/temp", "Sandbox/ManifestFiles"];

    private readonly ClientStart start = new();
    private Random random = new(0), serverRandom = new(0);
    private int faults;
    private string blocked = "";

    public void Dispose() => start.Dispose();

    [Theory]
    [MemberData(nameof(Seeds.Few), MemberType = typeof(Seeds))]
    public void Every_start_and_every_update_ends_in_the_game_or_in_a_dialog(int seed)
    {
        (random, serverRandom) = (new Random(seed), new Random(seed));
        for (int i = 1; i <= Versions; i++)
            Build($"1.0.{i}");
        start.VersionAnswer = AnswerVersion;
        start.FileAnswer = _ => AnswerFile();

        for (int i = 0; i < Starts; i++)
        {
            start.Newest.resVersion = $"1.0.{random.Next(Versions + 1)}";
            faults = random.Next(4);
            BlockFile();
            start.Launch();
            WaitForEnd(() => start.Game != null);
            UnblockFile();
            while (start.Scene.Shown.Length == 0 && random.Next(4) > 0)
                Update();
        }

        faults = 0;
        start.Launch();
        start.Host.WaitUntil(() => start.Game != null);
        Assert.Equal(("", start.Newest.resVersion), (start.Scene.Shown, GameVersion.GetResVersion()));
    }

    /// <summary>Lets the game start an update, and disturbs it until it has ended.</summary>
    private void Update()
    {
        foreach (Transform part in SceneObject.FindAll<Transform>(inactive: true))
            part.SceneObject.KeepAcrossScenes();
        start.Newest.resVersion = $"1.0.{random.Next(Versions + 1)}";
        start.Events.Clear();
        Launcher.Instance!.TryToUpdateResource(eReturnLoginReason.ForceUpdate);
        int calls = random.Next(6);
        WaitForEnd(() =>
        {
            if (calls > 0 && random.Next(8) == 0)
            {
                calls--;
                Call();
            }

            return calls == 0 && start.Events.Contains("LocalFunction");
        });
    }

    private void Call()
    {
        switch (random.Next(7))
        {
            case 0:
                start.Events.Clear();
                Launcher.Instance!.TryToUpdateResource(eReturnLoginReason.ChangeServer);
                break;
            case 1: GameHotFixLua.OnReturnLoginStatus(0); break;
            case 2: MgrBase.ClearAndReturnLogin(); break;
            case 3: SDKBIBridge.SendBIEventAction = (_, _) => throw new InvalidOperationException("no events today"); break;
            case 4: HotUpdateManager.Instance.ReCheckVersion(); break;
            case 5: LoadEmptyScene(); break;
            case 6: GameVersion.SetServerId(random.Next(3), GameVersion.EServerIdFrom.FROM_MANUAL_SET); break;
        }
    }

    /// <summary>Puts a file in a folder's place or the reverse, so that writing fails as on a full disk.</summary>
    private void BlockFile()
    {
        string name = blockable[random.Next(blockable.Length)], path = $"{start.Packages.Persistent}/{name}";
        if (File.Exists(path) || Directory.Exists(path) && Directory.EnumerateFileSystemEntries(path).Any())
            return;
        blocked = path;
        if (Directory.Exists(path))
            Directory.Delete(path);
        Directory.CreateDirectory(Path.GetDirectoryName(path)!);
        if (name.Contains('.', StringComparison.Ordinal))
            Directory.CreateDirectory(path);
        else
            File.WriteAllText(path, "");
    }

    private void UnblockFile()
    {
        if (Directory.Exists(blocked))
            Directory.Delete(blocked);
        else if (blocked.Length > 0)
            File.Delete(blocked);
        blocked = "";
    }

    private void WaitForEnd(Func<bool> isInGame) => start.Host.WaitUntil(() => isInGame() || start.Scene.Shown.Length > 0);

    private void LoadEmptyScene()
    {
        string path = Folders.Temporary + "/login.bundle";
        if (!File.Exists(path))
        {
            Bundle.Write(path, [("login.scene", "[]"u8.ToArray())]);
            Bundle.Open(path);
        }

        Scenes.Load("login");
    }

    private void Build(string version)
    {
        start.Packages.Add("Main/Assets/BrennAssets/BinaryData/text.txt", version + new string('x', 50_000))
            .Add("Main/bundles.json", """[{ "builtIn": true }, { "path": "Assets/BrennAssets/BinaryData/text.txt", "builtIn": false }]""");
        start.Packages.Build(version, settings => settings with { Code = start.Code.Files, Application = null });
    }

    private byte[]? AnswerVersion()
    {
        string right = Json.Write(new UpdateVersionResponse { retMsg = "", data = start.Newest }, JsonStyle.Members);
        return Fault(15) switch
        {
            0 => ClientStart.Reply("""{"retCode":1004,"retMsg":"too old"}"""),
            1 => ClientStart.Reply("<html>Log in to the network</html>"),
            2 => ClientStart.Reply(""),
            3 => ClientStart.Reply("""{"retCode":0,"data":{}}"""),
            4 => ClientStart.Reply(right.Replace("\"1.0.", "\"../", StringComparison.Ordinal)),
            5 => ClientStart.Reply(right.Replace("\"1.0.", "\"9.", StringComparison.Ordinal)),
            6 => ClientStart.Reply(right)[..^20],
            7 or 8 or 9 => SmallServer.Reply("500 Wrong"),
            _ => ClientStart.Reply(right),
        };
    }

    private byte[]? AnswerFile() => Fault(12) switch
    {
        0 => SmallServer.Reply("404 Not Found"),
        1 => SmallServer.Reply("200 OK", new byte[50_000]),
        2 => SmallServer.Reply("200 OK", new byte[50_000])[..10_000],
        3 => SmallServer.Reply("200 OK", "<html>Log in to the network</html>"u8.ToArray()),
        4 or 5 => SmallServer.Reply("503 Busy"),
        _ => null,
    };

    /// <summary>A random kind of fault, or a number that is none. The fewer faults, the more answers are right.</summary>
    private int Fault(int kinds)
    {
        lock (serverRandom)
            return serverRandom.Next(3) < faults ? serverRandom.Next(kinds) : kinds;
    }
}
