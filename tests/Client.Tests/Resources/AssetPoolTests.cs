using Engine.Hosting;
using Engine.Scene;
using QUON.Common;
using QUON.Resource;
using varn;

namespace Client.Tests.Resources;

public sealed class AssetPoolTests : IDisposable
{
    private readonly GamePackages packages = new();

    public void Dispose() => packages.Dispose();

    [Fact]
    public void Rents_of_one_asset_share_a_load_and_each_get_their_callback()
    {
        using HeadlessHost host = Begin();
        var calls = new List<string>();
        AssetResPoolManager pools = AssetResPoolManager.Instance;
        pools.RentAsset(ResourceType.ScriptObject, "card0", (name, request) => calls.Add($"1 {name} {request!.GetAsset<Card>()!.Value}"));
        pools.RentAsset(ResourceType.ScriptObject, "card0", (name, _) => calls.Add($"2 {name}"));
        pools.RentAsset(ResourceType.ScriptObject, "card0", Cancelled);
        pools.RecycleAsset(ResourceType.ScriptObject, "card0", Cancelled);
        // Another name for the same asset has its own pool entry and callback.
        pools.RentAsset(ResourceType.ScriptObject, "Card0.data", (name, _) => calls.Add($"3 {name}"));
        Assert.Empty(calls);
        host.WaitUntil(() => calls.Count == 3);
        Assert.Equal(["2 card0", "1 card0 0", "3 Card0.data"], calls);
        pools.RentAsset(ResourceType.ScriptObject, "card0", (_, _) => calls.Add("at once"));
        Assert.Equal("at once", calls[^1]);
        pools.RentAsset(ResourceType.ScriptObject, "nobody", (name, request) => calls.Add($"{name} {request == null}"));
        Assert.Equal("nobody True", calls[^1]);

        void Cancelled(string name, AssetRequest? request) => calls.Add("cancelled");
    }

    [Fact]
    public void Unused_assets_are_culled_a_few_per_pass()
    {
        using HeadlessHost host = Begin();
        AssetResPoolManager pools = AssetResPoolManager.Instance;
        for (int i = 0; i < 5; i++)
            pools.RentAsset(ResourceType.ScriptObject, $"card{i}", null, aSync: false);
        for (int i = 0; i < 5; i++)
            pools.RecycleAsset(ResourceType.ScriptObject, $"card{i}");
        // The first asset is rented again before the culling, so it stays.
        pools.RentAsset(ResourceType.ScriptObject, "card0", null);
        var left = new List<int>();
        for (int i = 0; i < 4; i++)
        {
            host.Step(0.125f);
            pools.OnUpdate(0);
            host.Step(0.125f);
            pools.OnUpdate(0);
            host.Step(0);
            left.Add(ResourceCore.GetInstance().MainPackage.GetAssetSystemImpl()!.AssetRequests.Count);
        }

        Assert.Equal([3, 1, 1, 1], left);
    }

    [Fact]
    public void UnLoad_releases_the_unused_assets_of_pools_registered_for_it()
    {
        using HeadlessHost host = Begin();
        AssetResPoolManager pools = AssetResPoolManager.Instance;
        AssetResPool pool = pools.RegisterPool(ResourceType.ScriptObject, unLoad: true, cullAbove: 10);
        Assert.Same(pool, pools.RegisterPool(ResourceType.ScriptObject, unLoad: false));
        pools.RentAsset(ResourceType.ScriptObject, "card0", null, aSync: false);
        pools.RentAsset(ResourceType.ScriptObject, "card1", null, aSync: false);
        pools.RecycleAsset(ResourceType.ScriptObject, "card0");
        pools.UnLoad();
        host.Step();
        Assert.Single(ResourceCore.GetInstance().MainPackage.GetAssetSystemImpl()!.AssetRequests);
    }

    [Fact]
    public void A_rented_asset_is_not_culled_and_is_reloaded_after_a_forced_unload()
    {
        using HeadlessHost host = Begin();
        AssetResPoolManager pools = AssetResPoolManager.Instance;
        var calls = new List<int>();
        AssetResData.AssetCallBack taken = (_, request) => calls.Add(request!.GetAsset<Card>()!.Value);
        pools.RentAsset(ResourceType.ScriptObject, "card1", taken, aSync: false);
        pools.RecycleAsset(ResourceType.ScriptObject, "card1");
        // Recycled once too often.
        pools.RecycleAsset(ResourceType.ScriptObject, "card1");
        pools.RentAsset(ResourceType.ScriptObject, "card1", taken, aSync: false);
        host.Step(1);
        pools.OnUpdate(0);
        host.Step();
        Assert.Single(ResourceCore.GetInstance().MainPackage.GetAssetSystemImpl()!.AssetRequests);

        ResourceCore.GetInstance().MainPackage.ForceUnloadAllAssets();
        pools.RentAsset(ResourceType.ScriptObject, "card1", taken, aSync: false);
        Assert.Equal([1, 1, 1], calls);
    }

    [Fact]
    public void Renting_a_loaded_asset_does_not_allocate()
    {
        using HeadlessHost host = Begin();
        AssetResPoolManager pools = AssetResPoolManager.Instance;
        AssetResData.AssetCallBack taken = static (_, _) => { };
        pools.RentAsset(ResourceType.ScriptObject, "card0", taken, aSync: false);
        Assert.Equal(0, Allocations.Of(() =>
        {
            pools.RentAsset(ResourceType.ScriptObject, "card0", taken);
            pools.RecycleAsset(ResourceType.ScriptObject, "card0", taken);
        }, 100));
    }

    [Fact]
    public void A_panel_is_instantiated_once_until_it_is_destroyed_or_cleared()
    {
        packages.Add("Main/Assets/BrennAssets/PanelTemplate/bag.template", """{ "name": "Bag" }""");
        using HeadlessHost host = Begin();
        var panels = new List<SceneObject?>();
        UIResourceManager manager = UIResourceManager.GetInstance();
        manager.LoadPanel("bag", (_, panel) => panels.Add(panel));
        manager.LoadPanel("bag", (_, panel) => panels.Add(panel));
        host.WaitUntil(() => panels.Count > 0);
        host.Step(frames: 3);
        SceneObject bag = Assert.Single(panels)!;
        Assert.Equal(("bag", false), (bag.Name, bag.Active));

        manager.DestroyPanel("bag");
        manager.LoadPanel("bag", (_, panel) => panels.Add(panel));
        host.WaitUntil(() => panels.Count == 2);
        // After Clear, the panel loads again.
        manager.Clear();
        manager.LoadPanel("bag", (name, panel) => throw new InvalidOperationException(panel!.Name));
        host.WaitUntil(() =>
            host.Entries.Any(entry => entry.Text.StartsWith("panelName:bag\nSystem.InvalidOperationException: bag", StringComparison.Ordinal)));
        manager.LoadPanel("nobody", (_, panel) => panels.Add(panel));
        Assert.Null(panels[2]);
    }

    private HeadlessHost Begin()
    {
        for (int i = 0; i < 5; i++)
            packages.Add($"Main/Assets/BrennAssets/ScriptObject/card{i}.data", Card.Source(i));
        packages.Add("Main/bundles.json", """[{ "path": "", "builtIn": true }]""").Build();
        return packages.Start();
    }
}
