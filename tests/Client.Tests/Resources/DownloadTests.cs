using System.Collections.Concurrent;
using BrennAsset;
using Engine.Application;
using Engine.Hosting;
using QUON.Common;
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
    public void Missing_bundles_are_downloaded_on_demand_and_cached()
    {
        using (HeadlessHost host = Start())
        {
            // Even synchronous loads finish later when they need a download.
            AssetRequest request = AssetsManager.LoadAssetSync("a/card", ResourceType.ScriptObject)!;
            RawFileRequest notes = AssetsManager.LoadRawFileSync("notes")!;
            Assert.Equal((false, false), (request.isDone, notes.isDone));
            host.WaitUntil(() => request.isDone && notes.isDone);
            Assert.Equal((1, "text"), (request.GetAsset<Card>()!.Value, notes.GetRawFileText()));
            Assert.Equal("text"u8, notes.GetCheckedRawFileData()!);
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
        Assert.False(request.isDone);
        host.Reachability = Reachability.LocalNetwork;
        host.Step(1.1f);
        host.WaitUntil(() => request.isDone);
    }

    [Fact]
    public void The_background_download_skips_tagged_bundles_and_reports_its_progress()
    {
        using HeadlessHost host = Start();
        ResourceCore core = ResourceCore.GetInstance();
        AssetRequest first = AssetsManager.LoadAssetAsync("a/card", ResourceType.ScriptObject)!;
        host.WaitUntil(() => first.isDone && core.DownloaderMgr == null);

        var progress = new List<(uint Done, uint All, bool Loads)>();
        core.SetUpdateUIAction((done, all, _, _, loads) => progress.Add((done, all, loads)));
        Assert.Equal((0u, 0u, false), Assert.Single(progress));
        // The list leaves out the bundles tagged Base and Hero.
        Assert.Equal(2, core.GetMiniLoadList().Count);
        core.StartMiniUpdate();
        host.WaitUntil(() => core.DownloaderMgr == null && core.IsMiniOver());
        Assert.Equal([(3u, 3u, true), (0u, 0u, false)], progress[^2..]);
        Assert.Equal(3, CacheSystem.GetCachedFilesCount("Main"));

        core.StartMiniUpdate();
        Assert.Equal("【MINI】no mini resource need download ~~~~~", host.Entries[^1].Text);
        core.SetUpdateUIAction((done, all, _, _, loads) => progress.Add((done, all, loads)));
        Assert.Equal((0u, 0u, false), progress[^1]);
    }

    [Fact]
    public void A_pending_load_completes_when_the_background_download_starts_meanwhile()
    {
        using HeadlessHost host = Start();
        AssetRequest request = AssetsManager.LoadAssetAsync("a/card", ResourceType.ScriptObject)!;
        host.Step();
        ResourceCore.GetInstance().StartMiniUpdate();
        host.WaitUntil(() => request.isDone);
    }

    [Theory]
    [InlineData(true)]
    [InlineData(false)]
    public void The_progress_counts_each_cached_bundle_once(bool isLoadFirst)
    {
        string[] cached = AddFarCards(8);
        using HeadlessHost host = Start();
        ResourceCore core = ResourceCore.GetInstance();
        if (isLoadFirst)
        {
            // The run goes on with this file when it has fetched the others, which are queued before it.
            string last = BundleOf("a").FileHash;
            services.Files.Fault = path => path.Contains(last) ? new() { StallAfter = 1 } : null;
            Load("a");
        }

        AssetRequest[] requests = Array.ConvertAll(cached, Load);
        host.WaitUntil(() => requests.All(request => request.isDone) && (isLoadFirst || core.DownloaderMgr == null));
        services.Files.Fault = static _ => new() { StallAfter = 1 };
        host.Step();
        core.StartMiniUpdate();
        if (!isLoadFirst)
            Load("a");
        host.Step(frames: 10);
        (uint Done, uint All) progress = default;
        core.SetUpdateUIAction((done, all, _, _, _) => progress = (done, all));
        Assert.Equal((8u, 11u), progress);
    }

    [Fact]
    public void A_tag_download_retries_and_reports_success_once()
    {
        using HeadlessHost host = Start();
        Assert.Null(LazyTagDownloader.Create(""));
        services.Files.Fault = static _ => new() { Status = 404 };
        LazyTagDownloader hero = LazyTagDownloader.Create("Hero")!;
        Assert.Same(hero, LazyTagDownloader.Create("Hero"));
        int successes = 0, shown = 0;
        hero.SetSuccessNotify(() => successes++);
        hero.SetUpdateAIAction(() => shown++);
        Assert.Equal((2, 0, false, 1), (hero.GetTotalCount(), hero.GetDownCount(), hero.IsOK, shown));
        // A load needs the same file: one download completes both.
        AssetRequest request = AssetsManager.LoadAssetAsync("hero1/card", ResourceType.ScriptObject)!;
        host.WaitUntil(() => LazyTagDownloadManager.GetInstance().DownloaderMgr is { IsRetryPending: true });
        services.Files.Fault = null;
        host.Step(1.1f);
        host.WaitUntil(() => hero.IsOK && request.isDone);
        Assert.Equal((1, 2, hero.GetTotalSize()), (successes, hero.GetDownCount(), hero.GetLoadSize()));
        hero.SetSuccessNotify(() => successes++);
        Assert.Equal(2, successes);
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
    public void Stopped_loads_go_on_with_the_next_background_download()
    {
        using HeadlessHost host = Start();
        ResourceCore core = ResourceCore.GetInstance();
        Download(host, "a");
        services.Files.Fault = static _ => new() { StallAfter = 1 };
        int answers = 0;
        AssetResPoolManager.Instance.RentAsset(ResourceType.ScriptObject, "b/card", Count);
        AssetRequest raw = AssetsManager.LoadRawFileAsync("notes")!;
        host.Step(frames: 3);
        core.ClearDownload();
        services.Files.Fault = null;
        host.Step(frames: 3);
        Assert.Equal((0, false), (answers, raw.isDone));

        // The pool has one request for both.
        AssetResPoolManager.Instance.RentAsset(ResourceType.ScriptObject, "b/card", Count);
        core.StartMiniUpdate();
        host.WaitUntil(() => answers == 2 && raw.isDone);

        void Count(string key, AssetRequest? request) => answers += request!.asset != null ? 1 : 0;
    }

    [Fact]
    public void Loads_that_wait_for_a_stopped_download_block_no_others()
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
        host.WaitUntil(() => near.isDone);
        AssetRequest[] far =
        [
            AssetsManager.LoadAssetAsync("far0/other", ResourceType.ScriptObject)!, AssetsManager.LoadAssetAsync("far1/card", ResourceType.ScriptObject)!,
            AssetsManager.LoadRawFileAsync("notes")!,
        ];
        ResourceCore.GetInstance().StartMiniUpdate();
        host.WaitUntil(() => far.All(request => request.isDone));
    }

    [Theory]
    [InlineData("load", "a", "b")]
    [InlineData("load", "b", "a")]
    [InlineData("background", "a", "b")]
    [InlineData("tag", "hero1", "hero2")]
    public void A_file_that_the_server_lacks_blocks_no_other(string way, string lacking, string good)
    {
        using HeadlessHost host = Start();
        string lackingHash = BundleOf(lacking).FileHash;
        services.Files.Fault = path => path.Contains(lackingHash) ? new() { Status = 404 } : null;
        if (way == "tag")
            LazyTagDownloader.Create("Hero");
        else if (way == "background")
            ResourceCore.GetInstance().StartMiniUpdate();
        else
            Array.ForEach([good, lacking], folder => Load(folder));
        host.WaitUntil(() => CacheSystem.IsCached("Main", BundleOf(good).FileHash));
    }

    [Fact]
    public void After_an_outage_a_load_does_not_wait_for_the_whole_background_download()
    {
        using HeadlessHost host = Start();
        services.Files.Fault = static _ => new() { Status = 500 };
        ResourceCore.GetInstance().StartMiniUpdate();
        AssetRequest request = Load("base");
        host.WaitUntil(() => host.Entries.Any(entry => entry.Text.StartsWith("====>>> download", StringComparison.Ordinal)
            && entry.Text.Contains(BundleOf("base").FileHash, StringComparison.Ordinal)));
        var asked = new ConcurrentQueue<string>();
        services.Files.Fault = path =>
        {
            asked.Enqueue(Path.GetFileNameWithoutExtension(path));
            return null;
        };
        host.Step(1.1f);
        host.WaitUntil(() => request.isDone);
        Assert.Equal(BundleOf("base").FileHash, asked.ElementAt(1));
    }

    [Fact]
    public void Offline_waiting_downloads_do_not_block_bundles_on_the_disk()
    {
        string[] far = AddFarCards(VarnSystemImpl.NORMAL_BUNDLES_PREFARAME);
        using HeadlessHost host = Start();
        Download(host, "a");
        host.Reachability = Reachability.None;
        Array.ForEach(far, folder => Load(folder));
        AssetRequest near = Load("a");
        host.WaitUntil(() => near.isDone);
    }

    [Fact]
    public void The_progress_listener_stays_while_a_retry_is_pending()
    {
        using HeadlessHost host = Start();
        ResourceCore core = ResourceCore.GetInstance();
        services.Files.Fault = static _ => new() { Status = 404 };
        core.StartMiniUpdate();
        host.WaitUntil(() => core.IsRetryPending);
        bool isDownloading = false;
        core.SetUpdateUIAction((_, _, _, _, loads) => isDownloading = loads);
        // A file that is already there makes a run that ends within the call.
        BundleInfo info = Info("base");
        BrennAsset.FileUtility.CreateFile(info.Bundle.CachedDataFilePath, "arrived");
        core.DownBundle(info, null);
        Assert.True(isDownloading);
        services.Files.Fault = null;
        host.Step(1.1f);
        host.WaitUntil(() => !isDownloading);
        Assert.True(core.IsMiniOver());
    }

    [Fact]
    public void A_download_callback_that_throws_does_not_stop_the_others()
    {
        using HeadlessHost host = Start();
        bool called = false;
        ResourceCore.GetInstance().DownBundle(Info("a"), (_, _) => throw new InvalidOperationException("broken"));
        ResourceCore.GetInstance().DownBundle(Info("a"), (ok, _) => called = ok);
        host.WaitUntil(() => called);
    }

    [Fact]
    public void A_downloaded_bundle_with_an_unsupported_load_method_fails()
    {
        using HeadlessHost host = Start();
        BundleOf("a").LoadMethod = EBundleLoadMethod.LoadFromMemory;
        AssetRequest request = Load("a");
        host.WaitUntil(() => request.isDone);
        Assert.Contains("can't be opened", request.error);
    }

    [Fact]
    public void A_file_that_arrived_unreported_is_indexed_by_the_next_run()
    {
        using HeadlessHost host = Start();
        PackageBundle bundle = BundleOf("a");
        BrennAsset.FileUtility.SafeCopyFile($"{packages.Server}/android/Main/{bundle.FileName}", bundle.CachedDataFilePath);
        ResourceCore.GetInstance().StartMiniUpdate();
        host.WaitUntil(() => CacheSystem.IsCached("Main", bundle.FileHash));
    }

    [Theory]
    [InlineData(true)]
    [InlineData(false)]
    public void A_cached_bundle_that_can_not_be_opened_is_downloaded_again_by_the_same_load(bool isAsync)
    {
        using HeadlessHost host = Start();
        Download(host, "a");
        File.WriteAllBytes(BundleOf("a").CachedDataFilePath, new byte[BundleOf("a").FileSize]);
        AssetRequest request = isAsync ? Load("a") : AssetsManager.LoadAssetSync("a/card", ResourceType.ScriptObject)!;
        host.WaitUntil(() => request.isDone);
        Assert.Equal(1, request.GetAsset<Card>()?.Value);
    }

    [Fact]
    public void After_a_damaged_asset_the_next_load_downloads_its_bundle_again()
    {
        packages.Add($"{Cards}user/card.data", Card.Source(2, next: "@Assets/BrennAssets/ScriptObject/a/card.data"));
        using HeadlessHost host = Start();
        Download(host, "user");
        DamageEntry(BundleOf("a").CachedDataFilePath, "card.data"u8);
        using (AssetRequest damaged = Load("user"))
        {
            host.WaitUntil(() => damaged.isDone);
            Assert.Null(damaged.GetAsset<Card>()!.Next);
            host.Step();
        }

        host.Step();
        AssetRequest request = Load("user");
        host.WaitUntil(() => request.isDone);
        Assert.Equal(1, request.GetAsset<Card>()!.Next?.Value);
    }

    private static AssetRequest Load(string folder) => AssetsManager.LoadAssetAsync($"{folder}/card", ResourceType.ScriptObject)!;

    private static BundleInfo Info(string folder) =>
        ResourceCore.GetInstance().MainPackage.GetAssetSystemImpl()!.BundleServices.GetBundleInfoByBundleName(BundleOf(folder).BundleName)!;

    private static PackageBundle BundleOf(string folder) =>
        ResourceCore.GetInstance().MainPackage.GetManifest()!.BundleDic[$"main_assets_brennassets_scriptobject_{folder}.bundle"];

    /// <summary>Loads a card and unloads it again, which leaves its bundles in the cache.</summary>
    private static void Download(HeadlessHost host, string folder)
    {
        using (AssetRequest request = Load(folder))
            host.WaitUntil(() => request.isDone);
        host.Step();
    }

    private static void DamageEntry(string bundlePath, ReadOnlySpan<byte> name)
    {
        byte[] data = File.ReadAllBytes(bundlePath);
        data[data.AsSpan().IndexOf(name) + 20]++;
        File.WriteAllBytes(bundlePath, data);
    }

    private string[] AddFarCards(int count)
    {
        string[] folders = [.. Enumerable.Range(0, count).Select(i => $"far{i}")];
        foreach (string folder in folders)
            packages.Add($"{Cards}{folder}/card.data", Card.Source(1));
        return folders;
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
