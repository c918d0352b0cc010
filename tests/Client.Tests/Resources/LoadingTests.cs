using BrennAsset;
using Engine.Assets;
using Engine.Hosting;
using Engine.Scene;
using QUON.Resource;
using SkiaSharp;
using varn;

namespace Client.Tests.Resources;

public sealed class LoadingTests : IDisposable
{
    private const string Cards = "Main/Assets/BrennAssets/ScriptObject/";

    private readonly GamePackages packages = new();

    public void Dispose() => packages.Dispose();

    [Fact]
    public void An_asset_is_loaded_and_unloaded_with_its_dependencies()
    {
        using HeadlessHost host = Begin();
        var called = new List<string>();
        AssetRequest request = AssetsManager.LoadAssetAsync("Heroes/First", ResourceType.ScriptObject, done => called.Add(done.resKey))!;
        Assert.Equal((1, LoadState.Loading, 0), (request.refCount, request.loadState, called.Count));
        host.WaitUntil(() => request.isDone);
        Assert.Equal("Heroes/First", Assert.Single(called));
        Card card = request.GetAsset<Card>()!;
        Assert.Equal((1, "over there", 3), (card.Value, card.Note!.Text, card.Next!.Value));
        Assert.Empty(Errors(host));
        Assert.Equal(3, System().BundleRequests.Count);

        request.Release();
        host.Step();
        Assert.Equal((LoadState.Unload, 0, 0), (request.loadState, System().AssetRequests.Count, System().BundleRequests.Count));
        Assert.True(card == null);
    }

    [Fact]
    public void A_synchronous_load_is_done_and_has_called_back_when_it_returns()
    {
        using HeadlessHost host = Begin();
        AssetRequest? completed = null;
        AssetRequest request = AssetsManager.LoadAssetSync("heroes/first", ResourceType.ScriptObject, done => completed = done)!;
        Assert.Same(request, completed);
        Assert.Equal((1, 1f), (request.GetAsset<Card>()!.Value, request.progress));

        // A second load shares the request; an asynchronous one calls back in the next frame.
        completed = null;
        Assert.Same(request, AssetsManager.LoadAssetAsync("Heroes/First.data", ResourceType.ScriptObject, done => completed = done));
        Assert.Equal((2, null), (request.refCount, completed));
        host.Step();
        Assert.Same(request, completed);
        request.Release();
        host.Step();
        Assert.Equal(LoadState.Loaded, request.loadState);

        // The bundles are open, so another asset from them loads synchronously too.
        Assert.True(AssetsManager.LoadAssetSync("heroes/third", ResourceType.ScriptObject)!.isDone);
    }

    [Fact]
    public void Loading_an_unknown_name_returns_null_and_logs_an_error()
    {
        using HeadlessHost host = Begin();
        Assert.Null(AssetsManager.LoadAssetAsync("nobody", ResourceType.ScriptObject));
        Assert.Equal("The location is invalid : ScriptObject_nobody", host.Entries[^1].Text);
        Assert.Null(AssetsManager.LoadRawFileSync("heroes/first"));
        Assert.Null(AssetsManager.LoadAssetSyncEx("main_nobody.bundle", ResourceType.None));
    }

    [Fact]
    public void Callbacks_come_in_order_and_may_change_what_is_loaded()
    {
        using HeadlessHost host = Begin();
        var calls = new List<string>();
        AssetRequest request = AssetsManager.LoadAssetAsync("heroes/first", ResourceType.ScriptObject, first =>
        {
            calls.Add("first");
            first.RemoveCompleteCallBack(Dropped);
            AssetsManager.LoadAssetAsync("heroes/first", ResourceType.ScriptObject, _ => calls.Add("again"));
            AssetsManager.LoadAssetSync("heroes/third", ResourceType.ScriptObject)!.Release();
        })!;
        request.AddCompleteCallBack(Dropped);
        request.AddCompleteCallBack(_ => calls.Add("second"));
        request.AddCompleteCallBack(Twice);
        request.AddCompleteCallBack(Twice);
        request.AddCompleteCallBack(_ => throw new InvalidOperationException("broken"));
        request.AddCompleteCallBack(_ => calls.Add("last"));
        Task task = request.Task;
        host.WaitUntil(() => request.isDone);
        Assert.Equal(["first", "second", "twice", "twice", "last", "again"], calls);
        Assert.True(task.IsCompleted);
        Assert.Equal("InvalidOperationException: broken", Errors(host)[^1]);

        // A callback added after completion waits until the request is updated again.
        request.AddCompleteCallBack(_ => calls.Add("late"));
        host.Step();
        Assert.Equal(6, calls.Count);
        AssetsManager.InvokeCompleteNoRation(request);
        host.Step();
        Assert.Equal("late", calls[^1]);

        void Dropped(AssetRequest _) => calls.Add("dropped");

        void Twice(AssetRequest done)
        {
            calls.Add("twice");
            done.RemoveCompleteCallBack(Twice);
        }
    }

    [Fact]
    public void A_load_that_follows_an_await_of_the_same_asset_calls_back()
    {
        using HeadlessHost host = Begin();
        int called = 0;
        _ = LoadTwice();
        host.WaitUntil(() => called == 1);

        async Task LoadTwice()
        {
            await AssetsManager.LoadAssetAsync("heroes/first", ResourceType.ScriptObject)!.Task;
            AssetsManager.LoadAssetAsync("heroes/first", ResourceType.ScriptObject, _ => called++);
        }
    }

    [Fact]
    public void Bundles_that_refer_to_each_other_keep_their_references_and_can_be_unloaded()
    {
        packages.Add(Cards + "a/user.data", Card.Source(1, next: "@target.data")).Add(Cards + "a/keep.data", Card.Source(2))
            .Add(Cards + "b/target.data", Card.Source(3)).Add(Cards + "b/back.data", Card.Source(4, next: "@keep.data"));
        using HeadlessHost host = Begin();
        AssetRequest keep = AssetsManager.LoadAssetSync("a/keep", ResourceType.ScriptObject)!;
        for (int i = 0; i < 2; i++)
        {
            using (AssetRequest user = AssetsManager.LoadAssetSync("a/user", ResourceType.ScriptObject)!)
                Assert.True(user.GetAsset<Card>()!.Next != null);
            host.Step(frames: 2);
        }

        keep.Release();
        host.Step();
        Assert.Empty(System().BundleRequests);
    }

    [Fact]
    public void The_number_of_bundles_opened_at_once_is_limited()
    {
        for (int i = 0; i < 25; i++)
            packages.Add($"{Cards}b{i}/card.data", Card.Source(i));
        using HeadlessHost host = Begin();
        AssetRequest[] requests = [.. Enumerable.Range(0, 25).Select(i => AssetsManager.LoadAssetAsync($"b{i}/card", ResourceType.ScriptObject)!)];
        Assert.Equal((25, 0), (System().ToLoadBundles.Count, System().LoadingBundles.Count));
        ResourceCore.GetInstance().MainPackage.UpdatePackage();
        Assert.Equal((15, 10), (System().ToLoadBundles.Count, System().BundleRequests.Values.Count(bundle => bundle.loadState != LoadState.Init)));
        Assert.True(AssetsManager.HasLoadAssets());
        host.WaitUntil(() => requests.All(request => request.isDone));
        Assert.Equal(Enumerable.Range(0, 25), requests.Select(request => request.GetAsset<Card>()!.Value));

        AssetsManager.SetMaxLoadCount();
        Assert.Equal(999, VarnSystemImpl.curBundlePreframe);
        AssetsManager.SetNormalLoadCount();
        Assert.Equal(10, VarnSystemImpl.curBundlePreframe);
    }

    [Fact]
    public void A_released_bundle_stays_loaded_while_another_depends_on_it()
    {
        using HeadlessHost host = Begin();
        VarnSystemImpl system = System();
        BundleRequest needed = system.LoadBundle(Info("texts"), isAsync: false)!, needing = system.LoadBundle(Info("heroes"), isAsync: false)!;
        needed.Release();
        host.Step();
        Assert.Equal(LoadState.Loaded, needed.loadState);
        needing.Release();
        host.Step();
        Assert.Equal((LoadState.Unload, LoadState.Unload, 0), (needed.loadState, needing.loadState, system.BundleRequests.Count));
        needed.Release();
        Assert.Equal("Release: main_assets_brennassets_scriptobject_texts.bundle refCount < 0", host.Entries[^1].Text);

        BundleInfo Info(string folder) => system.BundleServices.GetBundleInfoByBundleName($"main_assets_brennassets_scriptobject_{folder}.bundle")!;
    }

    [Fact]
    public void A_request_released_while_loading_is_unloaded_with_its_bundles_on_completion()
    {
        using HeadlessHost host = Begin();
        int called = 0;
        AssetRequest request = AssetsManager.LoadAssetAsync("heroes/first", ResourceType.ScriptObject, _ => called++)!;
        request.Release();
        host.WaitUntil(() => request.loadState == LoadState.Unload);
        host.Step();
        Assert.Equal((1, 0), (called, System().BundleRequests.Count));
    }

    [Fact]
    public void Everything_can_be_unloaded_at_once_also_from_within_a_callback()
    {
        using HeadlessHost host = Begin();
        AssetRequest held = AssetsManager.LoadAssetSync("heroes/third", ResourceType.ScriptObject)!;
        AssetRequest waiting = AssetsManager.LoadAssetAsync("heroes/first", ResourceType.ScriptObject)!;
        Task task = waiting.Task;
        AssetsManager.LoadAssetAsync("heroes/third", ResourceType.ScriptObject, _ => ResourceCore.GetInstance().MainPackage.ForceUnloadAllAssets());
        host.Step();
        Assert.Equal((LoadState.Unload, LoadState.Unload, true), (held.loadState, waiting.loadState, task.IsCompleted));
        host.Step(frames: 5);
        Assert.Equal((0, 0, 0), (System().LoadingAssets.Count, System().LoadedAssets.Count, System().BundleRequests.Count));
        held.Release();
        waiting.Release();
        Assert.Equal(1, AssetsManager.LoadAssetSync("heroes/first", ResourceType.ScriptObject)!.GetAsset<Card>()!.Value);
        Assert.Empty(Errors(host));
    }

    [Fact]
    public void A_whole_bundle_loads_by_its_case_insensitive_name()
    {
        using HeadlessHost host = Begin();
        AssetRequest request = AssetsManager.LoadAssetSyncEx("Main_Assets_BrennAssets_ScriptObject_Heroes.bundle", ResourceType.None)!;
        Assert.Equal("main_assets_brennassets_scriptobject_heroes.bundle", request.resKey);
        Assert.Equal(2, request.GetAsset<Bundle>()!.Paths.Count);
    }

    [Fact]
    public void Custom_configuration_texts_are_found_by_key()
    {
        packages.Add("Main/Assets/BrennAssets/b_tree/patrol.bytes", "走");
        using HeadlessHost host = Begin();
        // A text can be read a second time.
        Assert.Equal("走", CustomCfgManager.GetInstance().GetCfg("patrol", ".txt"));
        Assert.Equal("走", CustomCfgManager.GetInstance().GetCfg("patrol", ".txt"));
        Assert.Null(CustomCfgManager.GetInstance().GetCfg("sleep", ".txt"));
    }

    [Fact]
    public void A_scene_opens_by_name_once_its_bundles_are_loaded()
    {
        packages.Add("Main/Assets/BrennAssets/Scene/Harbour.scene", """[{ "name": "Lighthouse" }]""");
        using HeadlessHost host = Begin();
        SceneAssetRequest request = AssetsManager.LoadSceneAsync("Harbour")!;
        Assert.NotSame(request, AssetsManager.LoadSceneSync("Harbour"));
        host.WaitUntil(() => request.isDone);
        Engine.Application.Loading<string> scene = Scenes.Load("Harbour");
        host.WaitUntil(() => scene.IsDone);
        Assert.NotNull(SceneObject.Find("Lighthouse"));

        AssetsManager.UnloadScene(request);
        host.Step();
        Assert.Equal((LoadState.Unload, 1), (request.loadState, System().BundleRequests.Count));
    }

    [Theory]
    [InlineData("Scene/desert.scene", "Scene/harbour.scene", "[{0}]", 2048)]
    [InlineData("ModelTemplate/tank.template", "ModelTemplate/GameInit_AudioNuvo.template", "{0}", 64)]
    public void What_only_one_scene_or_template_uses_is_unloaded_with_it(string released, string staying, string form, int imageSize)
    {
        using var packages = new GamePackages { BundlesFolders = false };
        packages.Add("Main/bundles.json", """[{ "path": "", "builtIn": true }]""").Add("Corvo/bundles.json", """[{ "path": "", "builtIn": true }]""");
        const string drawing = """{ "components": [{ "type": "DrawnMesh", "fields": { "SharedMaterial": "@COLOR.material" } }] }""";
        // A plain image is small in the package only.
        using var image = new SKBitmap(imageSize, imageSize);
        byte[] file = image.Encode(SKEncodedImageFormat.Png, 100).ToArray();
        foreach (var (path, color) in new[] { (released, "sand"), (staying, "water") })
        {
            packages.Add("Main/Assets/BrennAssets/" + path, string.Format(form, drawing.Replace("COLOR", color)))
                .Add($"Main/Assets/BrennAssets/Material/{color}.material", $$"""{ "shader": "Stage/Lit", "values": { "_MainTex": "@{{color}}.png" } }""")
                .Add($"Main/Assets/BrennAssets/Texture/{color}.png", file);
        }

        packages.Build();
        using HeadlessHost host = packages.Start();
        Load(staying);
        string[] before = [.. System().BundleRequests.Keys];

        AssetRequest request = Load(released);
        Assert.Equal(before.Length + 1, System().BundleRequests.Count);
        request.Release();
        host.Step();

        Assert.Equal(before, System().BundleRequests.Keys);

        static AssetRequest Load(string path)
        {
            string name = Path.GetFileNameWithoutExtension(path);
            return path.EndsWith(".scene") ? AssetsManager.LoadSceneSync(name)! : AssetsManager.LoadAssetSync(name, ResourceType.ModelTemplate)!;
        }
    }

    [Fact]
    public void A_file_name_means_the_file_beside_the_one_that_refers_to_it()
    {
        foreach (var (hero, attack) in new[] { ("knight", 1), ("mage", 2) })
            packages.Add($"{Cards}{hero}/attack.data", Card.Source(attack)).Add($"{Cards}{hero}/card.data", Card.Source(0, next: "@attack.data"));
        using HeadlessHost host = Begin();

        int[] attacks = [.. new[] { "knight/card", "mage/card", "knight/card" }
            .Select(name => AssetsManager.LoadAssetSync(name, ResourceType.ScriptObject)!.GetAsset<Card>()!.Next!.Value)];

        Assert.Equal([1, 2, 1], attacks);
    }

    [Fact]
    public void A_failed_scene_request_releases_its_bundles()
    {
        packages.Add("Main/Assets/BrennAssets/Scene/Harbour.scene", "[]");
        using HeadlessHost host = Begin();
        PackageBundle bundle = ResourceCore.GetInstance().MainPackage.GetManifest()!.BundleDic["main_assets_brennassets_scene.bundle"];
        File.WriteAllText(bundle.StreamingFilePath, "cut");
        SceneAssetRequest request = AssetsManager.LoadSceneAsync("Harbour")!;
        host.WaitUntil(() => request.loadState == LoadState.Unload);
        host.Step();
        Assert.Equal((0, true), (System().BundleRequests.Count, request.isError));
    }

    [Fact]
    public void A_bundle_that_failed_is_tried_again_while_others_that_need_it_are_held()
    {
        using HeadlessHost host = Begin();
        string place = ResourceCore.GetInstance().MainPackage.GetManifest()!.BundleDic["main_assets_brennassets_scriptobject_texts.bundle"].StreamingFilePath;
        Assert.False(AssetsManager.LoadAssetSync("heroes/third", ResourceType.ScriptObject)!.isError);
        byte[] good = File.ReadAllBytes(place);
        File.WriteAllText(place, "cut");
        AssetRequest request = AssetsManager.LoadAssetSync("heroes/first", ResourceType.ScriptObject)!;
        Assert.Equal("main_assets_brennassets_scriptobject_texts.bundle LoadFromFile failed.", request.error);
        request.Release();
        host.Step();
        File.WriteAllBytes(place, good);
        Assert.Equal("over there", AssetsManager.LoadAssetSync("heroes/first", ResourceType.ScriptObject)!.GetAsset<Card>()!.Note!.Text);
    }

    [Fact]
    public void Configuration_is_read_from_its_own_package()
    {
        packages.Add("Corvo/Assets/BrennAssets/BinaryData/single_cfg.dat", [1, 2, 3]);
        using HeadlessHost host = Begin();
        string place = ResourceCore.GetInstance().CorvoPackage.GetManifest()!.BundleList[0].StreamingFilePath;
        byte[] good = File.ReadAllBytes(place);
        File.WriteAllText(place, "cut");
        Assert.Null(ResourceCore.GetInstance().LoadConfigBinaryData("single_cfg"));
        File.WriteAllBytes(place, good);
        host.Step();
        Assert.Equal([1, 2, 3], ResourceCore.GetInstance().LoadConfigBinaryData("single_cfg")!);
        Assert.Null(ResourceCore.GetInstance().LoadConfigBinaryData("sheet_cfg"));
        Assert.Null(ResourceCore.GetInstance().LoadConfigBinaryData(""));
    }

    [Fact]
    public void A_batch_calls_back_once_when_all_loads_are_done()
    {
        using HeadlessHost host = Begin();
        var reports = new List<bool>();
        var batch = new AssetRequestBatch();
        batch.LoadBatch([], ResourceType.ScriptObject, reports.Add);
        batch.LoadBatch(["heroes/first", "heroes/third"], ResourceType.ScriptObject, reports.Add, async: false);
        Assert.Equal([true, true], reports);
        batch.LoadBatch(["heroes/first", "nobody"], ResourceType.ScriptObject, reports.Add);
        Assert.Equal(2, reports.Count);
        // The callbacks of an abandoned batch don't count for the next one.
        batch.LoadBatch(["heroes/third", "heroes/first"], ResourceType.ScriptObject, reports.Add);
        host.WaitUntil(() => reports.Count == 3);
        Assert.True(reports[2]);
        batch.LoadBatch(["heroes/first", "nobody"], ResourceType.ScriptObject, reports.Add);
        host.WaitUntil(() => reports.Count == 4);
        Assert.False(reports[3]);
        batch.ReleaseAll();
        host.Step();
        Assert.Empty(System().AssetRequests);
    }

    private static VarnSystemImpl System() => ResourceCore.GetInstance().MainPackage.GetAssetSystemImpl()!;

    private static string[] Errors(HeadlessHost host) =>
        [.. host.Entries.Where(entry => entry.Kind is Engine.Application.LogKind.Error or Engine.Application.LogKind.Exception).Select(entry => entry.Text)];

    /// <summary>Starts with this content: "first" refers to a text and to "third", which refers to a card in another bundle.</summary>
    private HeadlessHost Begin()
    {
        packages.Add(Cards + "heroes/first.data", Card.Source(1, note: "@Assets/BrennAssets/ScriptObject/texts/place.txt", next: "@third.data"));
        packages.Add(Cards + "heroes/third.data", Card.Source(3, next: "@Assets/BrennAssets/ScriptObject/foes/last.data"));
        packages.Add(Cards + "foes/last.data", Card.Source(4));
        packages.Add(Cards + "texts/place.txt", "over there");
        packages.Add("Main/bundles.json", """[{ "path": "", "builtIn": true }]""").Add("Corvo/bundles.json", """[{ "path": "", "builtIn": true }]""");
        Assert.Empty(packages.Build().Warnings);
        return packages.Start();
    }
}
