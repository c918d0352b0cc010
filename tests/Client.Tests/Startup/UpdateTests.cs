using System.Text;
using System.Text.RegularExpressions;
using BrennAsset;
using Engine.Scene;
using Engine.Tests.Web;
using QUON.Common;
using QUON.HotUpdate;
using varn;

namespace Client.Tests.Startup;

/// <summary>Updates of an installed client over the network.</summary>
public sealed class UpdateTests : IDisposable
{
    private readonly ClientStart start = new();

    public void Dispose() => start.Dispose();

    [Fact]
    public void A_new_version_is_downloaded_once()
    {
        Publish("1.0.1", "new");
        start.Launch();
        var shown = new HashSet<string>();
        var bar = new List<float>();
        start.Host.WaitUntil(() =>
        {
            shown.Add($"{start.Scene.Screen.m_Tips!.Text} {start.Scene.Screen.m_PercentV!.Text}");
            bar.Add(start.Scene.Whole.Bar!.Value);
            return start.Game != null;
        });
        Assert.Contains("DownProgress 100%", shown);
        Assert.Contains("GameInit 100%", shown);
        Assert.Equal(bar.Order(), bar);
        Assert.InRange(bar[^1], 0.9f, 1);
        Assert.Equal("new", AssetsManager.LoadRawFileSync("text")!.GetRawFileText());
        Assert.Equal("1.0.1", GameVersion.GetResVersion());
        Assert.Equal(["/cdn/android/Main/PackageManifest_Main_1.0.1.zip"], start.Requests[1..2]);
        Assert.Empty(start.Errors());

        int before = start.Requests.Length;
        start.Launch();
        start.Host.WaitUntil(() => start.Game != null);
        Assert.Equal(1, start.Requests.Length - before);
    }

    [Fact]
    public void Code_that_was_changed_on_the_disk_is_downloaded_again()
    {
        var code = new GameCode(start.Packages.Server + "/../newer");
        start.Packages.Add("Main/bundles.json", """[{ "builtIn": true }, { "path": "Assets/BrennAssets/BinaryData", "builtIn": false }]""")
            .Add("Main/Assets/BrennAssets/ModelTemplate/GameInit_AudioNuvo.template",
                $$"""{ "name": "Newer", "components": [{ "type": "{{code.Component}}" }] }""");
        start.Packages.Build("1.0.1", settings => settings with { Code = code.Files, Application = null });
        start.Newest.resVersion = "1.0.1";
        start.Launch();
        start.Host.WaitUntil(HasGame);

        byte[] right = File.ReadAllBytes(code.Files[1]), wrong = [.. right];
        wrong[^1]++;
        string file = Directory.GetFiles(start.Packages.Persistent, "*", SearchOption.AllDirectories)
            .Single(path => File.ReadAllBytes(path).AsSpan().SequenceEqual(right));
        File.WriteAllBytes(file, wrong);
        // Damage the assembly list too.
        File.WriteAllText(Directory.GetFiles(start.Packages.Persistent + "/Sandbox/CacheFiles", "*.json", SearchOption.AllDirectories).Single(), "{}");
        start.Launch();
        start.Host.WaitUntil(HasGame);
        Assert.Equal(right, File.ReadAllBytes(file));
        Assert.Contains(start.Errors(), error => error.Contains("does not match the manifest", StringComparison.Ordinal));

        bool HasGame() => SceneObject.FindAll<StageBehaviour>().Any(part => part.GetType().FullName == code.Component);
    }

    [Theory]
    [InlineData(true)]
    [InlineData(false)]
    public void A_damaged_start_template_is_downloaded_again_or_ends_in_the_dialog(bool isOnline)
    {
        start.Packages.Add("Main/Assets/BrennAssets/ModelTemplate/GameInit_AudioNuvo.template",
            $$"""{ "name": "New", "components": [{ "type": "{{start.Code.Component}}" }] }""");
        start.Packages.Build("1.0.1", settings => settings with { Code = start.Code.Files, Application = null });
        start.Newest.resVersion = "1.0.1";
        start.Launch();
        start.Host.WaitUntil(() => start.Game != null);
        string file = Directory.GetFiles(start.Packages.Persistent + "/Sandbox/CacheFiles/Main/BundleFiles", "*", SearchOption.AllDirectories).Single();
        File.WriteAllBytes(file, new byte[new FileInfo(file).Length]);
        start.FileAnswer = _ => isOnline ? null : SmallServer.Reply("500 Wrong");
        start.Launch();
        start.Host.WaitUntil(() => start.Game != null || start.Scene.Shown.Length > 0);
        Assert.Equal(isOnline ? "" : "UpdateVersionFailed|ResetTitle", start.Scene.Shown);
    }

    [Fact]
    public void A_damaged_manifest_fails_only_one_start()
    {
        Publish("1.0.1", "new");
        start.Launch();
        start.Host.WaitUntil(() => start.Game != null);
        string file = $"{start.Packages.Persistent}/Sandbox/ManifestFiles/PackageManifest_Main_1.0.1.bytes";
        byte[] data = File.ReadAllBytes(file);
        data[data.AsSpan().IndexOf(Encoding.ASCII.GetBytes(HashUtility.StringMD5("new")))] = (byte)'x';
        File.WriteAllBytes(file, data);

        start.Launch();
        start.Host.WaitUntil(() => start.Scene.Shown.Length > 0);
        Assert.Equal("UpdateVersionFailed|ResetTitle", start.Scene.Shown);
        start.Launch();
        start.Host.WaitUntil(() => start.Game != null);
    }

    [Fact]
    public void The_update_skips_bundles_with_a_lazy_tag()
    {
        Publish("1.0.1", "new", tags: "\"OnDemand\"");
        start.Launch();
        BrennAsset.BrennAssetConfig.BrennAssetCfgInstance.LazyTagList = ["OnDemand"];
        start.Host.WaitUntil(() => start.Game != null);
        Assert.EndsWith(".zip", start.Requests[^1]);
        RawFileRequest text = AssetsManager.LoadRawFileAsync("text")!;
        start.Host.WaitUntil(() => text.isDone);
        Assert.Equal("new", text.GetRawFileText());
    }

    [Fact]
    public void Downloads_that_an_update_interrupts_get_the_new_version()
    {
        Publish("1.0.1", "new", tags: "\"OnDemand\"");
        start.Launch();
        BrennAsset.BrennAssetConfig.BrennAssetCfgInstance.LazyTagList = ["OnDemand"];
        start.Host.WaitUntil(() => start.Game != null);
        start.FileAnswer = static _ => SmallServer.Reply("503 Busy");
        LazyTagDownloader tag = LazyTagDownloader.Create("OnDemand")!;
        RawFileRequest text = AssetsManager.LoadRawFileAsync("text")!;
        start.Host.Step(frames: 3);

        Publish("1.0.2", "newer", tags: "\"OnDemand\"");
        Launcher.Instance!.TryToUpdateResource(eReturnLoginReason.ChangeServer);
        start.FileAnswer = null;
        start.Host.WaitUntil(() => text.isDone && tag.IsOK);

        Assert.Equal("newer", text.GetRawFileText());
        Assert.Equal((1, 1), (tag.GetDownCount(), tag.GetTotalCount()));
    }

    [Fact]
    public void A_version_published_while_the_game_runs_is_found()
    {
        start.Launch();
        start.Host.WaitUntil(() => start.Game != null);
        GameHotFixLua.OnReturnLoginStatus(0);
        start.Host.WaitUntil(() => start.Host.Entries.Any(entry => entry.Text.EndsWith("ReCheckRemoteVersionDone", StringComparison.Ordinal)));
        Assert.Equal("", start.Scene.Shown);

        Publish("1.0.1", "new");
        GameHotFixLua.OnReturnLoginStatus(0);
        start.Host.WaitUntil(() => start.Scene.Shown.Length > 0);
        Assert.Equal("RestartMessage|RestartTitle", start.Scene.Shown);
        start.Scene.Dialog.OnMiddleClick();
        Assert.Equal((1, "1.0.0"), (start.Restarts, GameVersion.GetResVersion()));

        // An update that the game triggers itself needs no restart.
        GameStateManager.Instance.FinishCurrState();
        Launcher.Instance!.TryToUpdateResource(eReturnLoginReason.ForceUpdate);
        start.Host.WaitUntil(() => start.Host.Entries.Count(entry => entry.Text.EndsWith("_steps:Done", StringComparison.Ordinal)) == 2);
        Assert.Equal("new", AssetsManager.LoadRawFileSync("text")!.GetRawFileText());
    }

    [Fact]
    public void A_game_made_by_the_guide_asks_for_a_restart_only_when_there_is_a_new_version()
    {
        string script = new DocPage("your-game.md").Blocks.Single(static block => block.File == "release.sh").Text;
        string reply = Regex.Match(script, "(?s)<< END\n(.*)\nEND").Groups[1].Value.Replace("$url", start.Newest.resDownloadUrl);
        string version = "1.0.0";
        start.VersionAnswer = () => ClientStart.Reply(reply.Replace("$1", version));
        start.Launch();
        start.Host.WaitUntil(() => start.Game != null);
        HotUpdateManager.Instance.ReCheckVersion();
        start.Host.WaitUntil(() => start.Host.Entries.Any(static entry => entry.Text.EndsWith("ReCheckRemoteVersionDone", StringComparison.Ordinal)));
        Assert.Equal("", start.Scene.Shown);

        version = "1.0.1";
        HotUpdateManager.Instance.ReCheckVersion();
        start.Host.WaitUntil(() => start.Scene.Shown.Length > 0);
        Assert.Equal("RestartMessage|RestartTitle", start.Scene.Shown);
    }

    [Theory]
    [InlineData("missing", "DownloadFailedErrorCode:-30005")]
    [InlineData("changed", "DownloadFailedErrorCode:")]
    [InlineData("cut", "DownloadFailedErrorCode:")]
    [InlineData("no manifest", "-30005")]
    [InlineData("no space", "DiskSpaceNotEnough")]
    [InlineData("bad version", "is not a valid version")]
    public void An_update_that_fails_says_why_and_the_next_start_succeeds(string fault, string reason)
    {
        Publish("1.0.1", new string('x', 200_000));
        switch (fault)
        {
            case "missing":
                start.FileAnswer = path => path.EndsWith(".zip", StringComparison.Ordinal) ? null : SmallServer.Reply("404 Not Found");
                break;
            case "changed":
                start.FileAnswer = path => path.EndsWith(".zip", StringComparison.Ordinal) ? null : SmallServer.Reply("200 OK", new byte[200_000]);
                break;
            case "cut":
                start.FileAnswer = path => path.EndsWith(".zip", StringComparison.Ordinal) ? null : SmallServer.Reply("200 OK", new byte[200_000])[..50_000];
                break;
            case "no manifest":
                start.FileAnswer = _ => SmallServer.Reply("404 Not Found");
                break;
            case "no space":
                start.FreeSpace = 200 << 20;
                break;
            default:
                start.Newest.resVersion = "../../1.0.1";
                break;
        }

        start.Launch();
        start.Host.WaitUntil(() => start.Scene.Shown.Length > 0 || start.Game != null);
        Assert.Equal("UpdateVersionFailed|ResetTitle", start.Scene.Shown);
        Assert.Contains(start.Host.Entries, entry => entry.Text.Contains("UpdateRes Failed,Error:", StringComparison.Ordinal)
            && entry.Text.Contains(reason, StringComparison.Ordinal));
        Assert.Contains("updateResOperationFailed", start.Events);

        start.FileAnswer = null;
        start.FreeSpace = 0;
        start.Newest.resVersion = "1.0.1";
        start.Launch();
        start.Host.WaitUntil(() => start.Game != null);
        Assert.Equal(200_000, AssetsManager.LoadRawFileSync("text")!.GetRawFileText()!.Length);
    }

    /// <summary>Puts a version on the server, with a file that the installed client lacks.</summary>
    private void Publish(string version, string text, string tags = "")
    {
        start.Packages.Add("Main/Assets/BrennAssets/BinaryData/text.txt", text)
            .Add("Main/bundles.json",
                $$"""[{ "builtIn": true }, { "path": "Assets/BrennAssets/BinaryData/text.txt", "builtIn": false, "tags": [{{tags}}] }]""");
        start.Packages.Build(version, settings => settings with { Code = start.Code.Files, Application = null });
        start.Newest.resVersion = version;
    }
}
