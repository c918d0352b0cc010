using BrennAsset;
using Engine.Application;
using Engine.Hosting;
using QUON.Resource;
using Services;
using Services.Files;
using varn;

namespace Client.Tests.Resources;

public sealed class DownloadTests : IDisposable
{
    private const string Cards = "Main/Assets/BrennAssets/ScriptObject/";

    private readonly LocalServices services = LocalServices.Start();
    private readonly GamePackages packages = new();

    public DownloadTests()
    {
        services.Files.Folder = packages.Server;
        packages.Address = services.Address + FileService.PathOf("").TrimEnd('/');
    }

    public void Dispose()
    {
        packages.Dispose();
        services.Dispose();
    }

    [Fact]
    public void What_is_not_here_is_fetched_when_it_is_needed_and_kept()
    {
        using (HeadlessHost host = Start())
        {
            // Even when asked for at once: look at isDone.
            AssetRequest request = AssetsManager.LoadAssetSync("a/card", ResourceType.ScriptObject)!;
            RawFileRequest notes = AssetsManager.LoadRawFileSync("notes")!;
            Assert.Equal((false, false), (request.isDone, notes.isDone));
            host.WaitUntil(() => request.isDone && notes.isDone);
            Assert.Equal((1, "text"), (request.GetAsset<Card>()!.Value, notes.GetRawFileText()));
            Assert.Equal("text"u8, notes.GetCheckedRawFileData()!);
            // Others are still missing.
            Assert.False(ResourceCore.GetInstance().IsMiniOver());
        }

        services.Files.Fault = static _ => new() { Status = 500 };
        using (HeadlessHost host = packages.Start())
        {
            Assert.True(AssetsManager.LoadAssetSync("a/card", ResourceType.ScriptObject)!.isDone);
            Assert.True(AssetsManager.LoadRawFileSync("notes")!.isDone);
        }
    }

    public static TheoryData<FileFault> Faults() => [new FileFault { Status = 404 }, new FileFault { Damaged = true }, new FileFault { CutAfter = 10 }];

    [Theory]
    [MemberData(nameof(Faults), DisableDiscoveryEnumeration = true)]
    public void A_load_waits_until_its_download_succeeds(FileFault fault)
    {
        using HeadlessHost host = Start();
        int asked = 0;
        services.Files.Fault = _ => Interlocked.Increment(ref asked) > 0 ? fault : null;
        AssetRequest request = AssetsManager.LoadAssetAsync("a/card", ResourceType.ScriptObject)!;
        host.WaitUntil(() => Volatile.Read(ref asked) > 0 && host.Entries.Any(entry => entry.Text == "【MINI】resource download failed retry !!!"));
        Assert.Equal((false, 0), (request.isDone, CacheSystem.GetCachedFilesCount("Main")));
        services.Files.Fault = null;
        host.Step(1.1f);
        host.WaitUntil(() => request.isDone);
        Assert.Equal(1, request.GetAsset<Card>()!.Value);
    }

    [Fact]
    public void Without_a_network_a_load_waits_for_it()
    {
        using HeadlessHost host = Start();
        host.Reachability = Reachability.None;
        AssetRequest request = AssetsManager.LoadAssetAsync("a/card", ResourceType.ScriptObject)!;
        host.Step(0.5f, 10);
        int runs = host.Entries.Count(entry => entry.Text == "【MINI】resource download failed retry !!!");
        Assert.Equal((false, 1), (request.isDone, runs));
        host.Reachability = Reachability.LocalNetwork;
        host.Step(1.1f);
        host.WaitUntil(() => request.isDone);
    }

    [Fact]
    public void The_background_download_fetches_all_but_the_tagged_ones_and_tells_how_far_it_is()
    {
        using HeadlessHost host = Start();
        ResourceCore core = ResourceCore.GetInstance();
        AssetRequest first = AssetsManager.LoadAssetAsync("a/card", ResourceType.ScriptObject)!;
        host.WaitUntil(() => first.isDone && core.DownloaderMgr == null);

        var progress = new List<(uint Done, uint All, bool Loads)>();
        core.SetUpdateUIAction((done, all, _, _, loads) => progress.Add((done, all, loads)));
        Assert.Equal((0u, 0u, false), Assert.Single(progress));
        // Without those of the tags Base and Hero.
        Assert.Equal(2, core.GetMiniLoadList().Count);
        core.StartMiniUpdate();
        host.WaitUntil(core.IsMiniOver);
        Assert.Equal([(3u, 3u, true), (0u, 0u, false)], progress[^2..]);
        Assert.Equal(3, CacheSystem.GetCachedFilesCount("Main"));

        core.StartMiniUpdate();
        Assert.Equal("【MINI】no mini resource need download ~~~~~", host.Entries[^1].Text);
    }

    [Fact]
    public void A_load_on_its_way_ends_also_when_the_background_download_begins()
    {
        using HeadlessHost host = Start();
        AssetRequest request = AssetsManager.LoadAssetAsync("a/card", ResourceType.ScriptObject)!;
        host.Step();
        ResourceCore.GetInstance().StartMiniUpdate();
        host.WaitUntil(() => request.isDone);
    }

    [Fact]
    public void The_bundles_of_a_tag_come_together()
    {
        using HeadlessHost host = Start();
        Assert.Null(LazyTagDownloader.Create(""));
        services.Files.Fault = static _ => new() { Status = 404 };
        LazyTagDownloader hero = LazyTagDownloader.Create("Hero")!;
        Assert.Same(hero, LazyTagDownloader.Create("Hero"));
        int told = 0, shown = 0;
        hero.SetSuccessNotify(() => told++);
        hero.SetUpdateAIAction(() => shown++);
        Assert.Equal((2, 0, false, 1), (hero.GetTotalCount(), hero.GetDownCount(), hero.IsOK, shown));
        // Wanted by a load too, the file is fetched once and answers both.
        AssetRequest request = AssetsManager.LoadAssetAsync("hero1/card", ResourceType.ScriptObject)!;
        host.WaitUntil(() => host.Entries.Any(entry => entry.Text.StartsWith("下载失败", StringComparison.Ordinal)));
        services.Files.Fault = null;
        host.Step(1.1f);
        host.WaitUntil(() => hero.IsOK && request.isDone);
        Assert.Equal((1, 2, hero.GetTotalSize()), (told, hero.GetDownCount(), hero.GetLoadSize()));
        hero.SetSuccessNotify(() => told++);
        Assert.Equal(2, told);
        Assert.True(LazyTagDownloader.Create("Nobody")!.IsOK);
    }

    [Fact]
    public void Downloads_that_were_stopped_stay_stopped()
    {
        using HeadlessHost host = Start();
        services.Files.Fault = static _ => new() { Status = 404 };
        AssetRequest request = AssetsManager.LoadAssetAsync("a/card", ResourceType.ScriptObject)!;
        LazyTagDownloader.Create("Hero");
        host.Step(frames: 10);
        ResourceCore.GetInstance().ClearDownload();
        services.Files.Fault = null;
        host.Step(0.5f, 10);
        Assert.Equal((false, 0), (request.isDone, CacheSystem.GetCachedFilesCount("Main")));
        ResourceCore.GetInstance().Clear();
        Assert.Equal((LoadState.Unload, false), (request.loadState, ResourceCore.InitFlag));
    }

    [Fact]
    public void Loads_that_wait_for_a_stopped_download_hold_up_no_others()
    {
        for (int i = 0; i < VarnSystemImpl.NORMAL_BUNDLES_PREFARAME; i++)
            packages.Add($"{Cards}far{i}/card.data", Card.Source(i)).Add($"{Cards}far{i}/other.data", Card.Source(i));
        using HeadlessHost host = Start();
        AssetRequest near = AssetsManager.LoadAssetAsync("a/card", ResourceType.ScriptObject)!;
        host.WaitUntil(() => near.isDone);
        near.Release();
        host.Step();
        services.Files.Fault = static _ => new() { StallAfter = 1 };
        for (int i = 0; i < VarnSystemImpl.NORMAL_BUNDLES_PREFARAME; i++)
            AssetsManager.LoadAssetAsync($"far{i}/card", ResourceType.ScriptObject);
        AssetsManager.LoadRawFileAsync("notes");
        host.Step();
        ResourceCore.GetInstance().ClearDownload();
        services.Files.Fault = null;
        near = AssetsManager.LoadAssetAsync("a/card", ResourceType.ScriptObject)!;
        AssetRequest[] far =
        [
            AssetsManager.LoadAssetAsync("far0/other", ResourceType.ScriptObject)!, AssetsManager.LoadAssetAsync("far1/card", ResourceType.ScriptObject)!,
            AssetsManager.LoadRawFileAsync("notes")!,
        ];
        host.WaitUntil(() => near.isDone && far.All(request => request.isDone));
    }

    private HeadlessHost Start()
    {
        foreach (string folder in new[] { "a", "b", "base", "hero1", "hero2" })
            packages.Add($"{Cards}{folder}/card.data", Card.Source(1));
        packages.Add("Main/Assets/BrennAssets/BinaryData/notes.txt", "text");
        packages.Add("Main/bundles.json", """
            [{ "path": "Assets/BrennAssets/ScriptObject/hero1", "tags": ["Hero"] }, { "path": "Assets/BrennAssets/ScriptObject/hero2", "tags": ["Hero"] },
             { "path": "Assets/BrennAssets/ScriptObject/base", "tags": ["Base"] }]
            """).Build();
        HeadlessHost host = packages.Start();
        BrennAssetConfig.BrennAssetCfgInstance.LazyTagList = ["Hero"];
        return host;
    }
}
