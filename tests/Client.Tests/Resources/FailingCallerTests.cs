using System.Globalization;
using BrennAsset;
using Engine.Hosting;
using Engine.Scene;
using QUON.Common;
using QUON.Resource;
using Services;
using Services.Files;
using varn;

namespace Client.Tests.Resources;

/// <summary>Callbacks that throw or give their asset back, stopped downloads, a full disk and odd file names.</summary>
public sealed class FailingCallerTests : IDisposable
{
    private const string Cards = "Main/Assets/BrennAssets/ScriptObject/";
    private const string Files = "Main/Assets/BrennAssets/BinaryData/";
    private const string Panels = "Main/Assets/BrennAssets/PanelTemplate/";
    private const string Tag = "Hero", OtherTag = "Foe";

    private static readonly FileFault stalled = new() { StallAfter = 1 };

    private readonly LocalServices services = LocalServices.Start();
    private readonly GamePackages packages = new();

    public FailingCallerTests()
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
    public void A_load_completes_after_the_tag_download_that_had_its_file_was_stopped()
    {
        using HeadlessHost host = StartWithTags();
        services.Files.Fault = static _ => stalled;
        LazyTagDownloader.Create(Tag);
        AssetRequest request = Load("hero");
        host.Step();

        services.Files.Fault = null;
        LazyTagDownloadManager.GetInstance().Stop(notify: false);

        host.WaitUntil(() => request.isDone);
        Assert.Equal(1, request.GetAsset<Card>()!.Value);
    }

    [Fact]
    public void A_tag_download_reports_its_success_although_its_progress_listener_fails()
    {
        using HeadlessHost host = StartWithTags();
        LazyTagDownloader download = LazyTagDownloader.Create(Tag)!;
        bool isClosed = false, isReported = false;
        download.SetSuccessNotify(() => isReported = true);
        download.SetUpdateAIAction(() => FailIf(isClosed));

        isClosed = true;
        host.WaitUntil(() => download.IsOK);

        Assert.True(isReported);
    }

    [Fact]
    public void A_failing_progress_listener_does_not_stop_the_progress_of_other_tags()
    {
        using HeadlessHost host = StartWithTags();
        services.Files.Fault = static _ => stalled;
        LazyTagDownloader first = LazyTagDownloader.Create(Tag)!, second = LazyTagDownloader.Create(OtherTag)!;
        bool isClosed = false;
        int shown = 0;
        first.SetUpdateAIAction(() => FailIf(isClosed));
        second.SetUpdateAIAction(() => shown++);

        (isClosed, shown) = (true, 0);
        host.Step(frames: 10);

        Assert.NotEqual(0, shown);
    }

    [Fact]
    public void A_damaged_file_is_downloaded_again_although_the_success_listener_of_its_tag_failed()
    {
        using HeadlessHost host = StartWithTags();
        LazyTagDownloader download = LazyTagDownloader.Create(Tag)!;
        download.SetSuccessNotify(() => FailIf(true));
        host.WaitUntil(() => download.IsOK);
        host.Step();
        PackageBundle bundle = Main.GetManifest()!.BundleList.Single(bundle => bundle.HasTag([Tag]));
        File.WriteAllBytes(bundle.CachedDataFilePath, new byte[bundle.FileSize]);

        AssetRequest request = Load("hero");

        host.WaitUntil(() => request.isDone);
        Assert.Equal(1, request.GetAsset<Card>()!.Value);
    }

    [Fact]
    public void The_background_download_counts_as_complete_although_its_listener_fails_at_the_end()
    {
        using HeadlessHost host = StartWithTags();
        bool hasEnded = false;
        ResourceCore.GetInstance().StartMiniUpdate();
        ResourceCore.GetInstance().SetUpdateUIAction((_, _, _, _, isLoading) =>
        {
            hasEnded = !isLoading;
            FailIf(hasEnded);
        });

        host.WaitUntil(() => hasEnded);

        Assert.True(ResourceCore.GetInstance().IsMiniOver());
    }

    [Fact]
    public void The_end_of_one_download_does_not_look_up_every_missing_file()
    {
        const int missing = 100;
        for (int i = 0; i < missing; i++)
            packages.Add($"{Cards}far{i}/card.data", Card.Source(1));
        using HeadlessHost host = StartWithTags();
        packages.PluginCalls.Clear();

        AssetRequest request = Load("near");
        host.WaitUntil(() => request.isDone && ResourceCore.GetInstance().DownloaderMgr == null);

        Assert.InRange(packages.PluginCalls.Count, 0, missing / 2);
    }

    [Fact]
    public void A_failing_callback_does_not_keep_a_rented_asset_from_the_others()
    {
        using HeadlessHost host = StartBuiltIn();
        bool hasFailed = false;
        var delivered = new List<string>();
        Rent("card1", (_, _) => delivered.Add("first"));
        Rent("card1", (_, _) =>
        {
            hasFailed = true;
            FailIf(true);
        });
        Rent("card1", (_, _) => delivered.Add("last"));

        host.WaitUntil(() => hasFailed);

        Assert.Equal(["first", "last"], delivered.Order());
    }

    [Fact]
    public void An_asset_can_be_rented_after_the_callback_of_another_borrower_failed()
    {
        using HeadlessHost host = StartBuiltIn();
        Record.Exception(() => Rent("card1", (_, _) => FailIf(true), isAsync: false));
        int? value = null;

        Rent("card1", (_, request) => value = request?.GetAsset<Card>()?.Value, isAsync: false);

        Assert.Equal(1, value);
    }

    [Fact]
    public void A_callback_that_gives_its_asset_back_can_rent_another_one()
    {
        using HeadlessHost host = StartBuiltIn();
        AssetResPoolManager.Instance.RegisterPool(ResourceType.ScriptObject, unLoad: true);
        (string Name, int Value)? delivered = null;
        Rent("card1", GiveBack);

        host.WaitUntil(() => delivered != null);

        Assert.Equal(("card2", 2), delivered);

        void GiveBack(string name, AssetRequest? request)
        {
            AssetResPoolManager.Instance.RecycleAsset(ResourceType.ScriptObject, name, GiveBack);
            AssetResPoolManager.Instance.UnLoad();
            Rent("card2", (next, loaded) => delivered = (next, loaded!.GetAsset<Card>()!.Value));
        }
    }

    [Fact]
    public void An_asset_that_its_callback_gives_back_is_unloaded()
    {
        using HeadlessHost host = StartBuiltIn();
        AssetResPoolManager.Instance.RegisterPool(ResourceType.ScriptObject, unLoad: true);
        AssetRequest? rented = null;
        Rent("card1", GiveBack, isAsync: false);

        host.Step(frames: 2);

        Assert.Equal(LoadState.Unload, rented!.loadState);

        void GiveBack(string name, AssetRequest? request)
        {
            rented = request;
            AssetResPoolManager.Instance.RecycleAsset(ResourceType.ScriptObject, name, GiveBack);
            AssetResPoolManager.Instance.UnLoad();
        }
    }

    [Fact]
    public void Built_in_content_loads_although_the_application_version_can_not_be_saved()
    {
        AddBuiltInCards();
        // A folder in the file's place refuses the write, as a full disk does.
        Directory.CreateDirectory($"{packages.Persistent}/Sandbox/ApplicationFootPrint.bytes");

        using HeadlessHost host = packages.Open();
        bool isInitialized = false;

        ResourceCore.GetInstance().Initialize(() => isInitialized = true);
        host.WaitUntil(() => isInitialized);

        Assert.Equal(1, AssetsManager.LoadAssetSync("card1", ResourceType.ScriptObject)!.GetAsset<Card>()!.Value);
    }

    [Fact]
    public void Files_arrive_whatever_characters_their_names_have()
    {
        const int namesInUrls = 4;
        string[] names = ["hash#1.txt", "percent%41.txt", "question?.txt", "extension.c#"];
        foreach (string name in names)
            packages.Add(Files + name, name);
        packages.Build(change: settings => settings with { NameStyle = namesInUrls });
        using HeadlessHost host = packages.Start();

        RawFileRequest[] requests = [.. names.Select(name => AssetsManager.LoadRawFileAsync(name)!)];

        host.WaitUntil(() => requests.All(request => request.isDone));
        Assert.Equal(names, requests.Select(request => request.GetRawFileText()));
    }

    [Fact]
    public void Clearing_the_assets_does_not_leave_the_caller_of_the_shaders_waiting()
    {
        packages.Add("Main/Assets/Shaders/plain.vert", "void main() {}").Add("Main/Assets/Shaders/plain.frag", "void main() {}")
            .Add("Main/Assets/Shaders/plain.shader", """{ "name": "Plain", "vertex": "plain.vert", "fragment": "plain.frag" }""");
        using HeadlessHost host = StartBuiltIn();
        bool isReported = false;
        AssetsManager.GetInstance().LoadShaderAsync(() => isReported = true);

        AssetsManager.GetInstance().Clear();

        host.WaitUntil(() => isReported);
    }

    [Fact]
    public void Clearing_the_panels_does_not_leave_their_callers_waiting()
    {
        packages.Add(Panels + "bag.template", """{ "name": "Bag" }""");
        using HeadlessHost host = StartBuiltIn();
        var delivered = new List<SceneObject?>();
        UIResourceManager.GetInstance().LoadPanel("bag", (_, panel) => delivered.Add(panel));

        UIResourceManager.GetInstance().Clear();

        host.WaitUntil(() => delivered.Count > 0);
        Assert.Equal([null], delivered);
    }

    [Fact]
    public void A_synchronous_load_returns_its_request_although_the_callback_fails()
    {
        using HeadlessHost host = StartBuiltIn();

        AssetRequest? request = AssetsManager.LoadAssetSync("card1", ResourceType.ScriptObject, _ => FailIf(true));

        Assert.Equal(1, request!.GetAsset<Card>()!.Value);
    }

    [Theory]
    [InlineData("sv-SE")]
    [InlineData("fa-IR")]
    public void The_error_of_an_update_does_not_depend_on_the_language(string language)
    {
        CultureInfo former = CultureInfo.CurrentCulture;
        using HeadlessHost host = StartBuiltIn();
        try
        {
            CultureInfo.CurrentCulture = new CultureInfo(language);
            BrennAsset.AsyncOperationBase update = Main.UpdatePackageManifestAsync("9.9.9");
            host.WaitUntil(() => update.IsDone);
            Assert.Equal("-30005", update.Error);
        }
        finally
        {
            CultureInfo.CurrentCulture = former;
        }
    }

    [Fact]
    public void Cleaning_the_cache_deletes_both_the_archive_and_the_unpacked_file()
    {
        const string rules = """[{ "path": "", "builtIn": true, "zip": true }]""";
        packages.Add(Files + "old.json", "{}").Add("Main/bundles.json", rules).Build();
        using (packages.Start())
            Assert.Equal("{}", AssetsManager.LoadRawFileSync("old")!.GetRawFileText());
        // A client that shipped with other content.
        packages.Add(Files + "old.json", "[]").Build(change: settings => settings with { Server = null });
        using HeadlessHost host = packages.Start();

        ClearUnusedCacheFilesOperation cleaning = Main.ClearUnusedCacheFilesAsync();
        host.WaitUntil(() => cleaning.IsDone);

        Assert.Empty(Directory.EnumerateFiles($"{packages.Persistent}/Sandbox/CacheFiles", "*", SearchOption.AllDirectories));
    }

    private static ResourcePackage Main => ResourceCore.GetInstance().MainPackage;

    private static AssetRequest Load(string folder) => AssetsManager.LoadAssetAsync($"{folder}/card", ResourceType.ScriptObject)!;

    private static void Rent(string name, AssetResData.AssetCallBack callBack, bool isAsync = true) =>
        AssetResPoolManager.Instance.RentAsset(ResourceType.ScriptObject, name, callBack, isAsync);

    /// <summary>Fails like a listener whose panel was closed.</summary>
    private static void FailIf(bool isClosed)
    {
        if (isClosed)
            throw new InvalidOperationException("The panel is closed.");
    }

    /// <summary>Starts with the cards "near/card", "hero/card" and "foe/card" on the server; the last two have a tag.</summary>
    private HeadlessHost StartWithTags()
    {
        packages.Add(Cards + "near/card.data", Card.Source(1)).Add(Cards + "hero/card.data", Card.Source(1)).Add(Cards + "foe/card.data", Card.Source(1));
        packages.Add("Main/bundles.json", $$"""
            [{ "path": "Assets/BrennAssets/ScriptObject/hero", "tags": ["{{Tag}}"] },
             { "path": "Assets/BrennAssets/ScriptObject/foe", "tags": ["{{OtherTag}}"] }]
            """).Build();
        HeadlessHost host = packages.Start();
        BrennAssetConfig.BrennAssetCfgInstance.LazyTagList = [Tag, OtherTag];
        return host;
    }

    private HeadlessHost StartBuiltIn()
    {
        AddBuiltInCards();
        return packages.Start();
    }

    private void AddBuiltInCards() =>
        packages.Add(Cards + "card1.data", Card.Source(1)).Add(Cards + "card2.data", Card.Source(2))
            .Add("Main/bundles.json", """[{ "path": "", "builtIn": true }]""").Build();
}
