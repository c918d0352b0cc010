using BrennAsset;
using Engine.Hosting;
using QUON.Resource;
using varn;

namespace Client.Tests.Resources;

/// <summary>The per-frame work of an idle game must not allocate.</summary>
public sealed class IdleTests : IDisposable
{
    private readonly GamePackages packages = new();

    public void Dispose() => packages.Dispose();

    [Fact]
    public void Updating_loaded_assets_and_looking_up_known_names_do_not_allocate()
    {
        for (int i = 0; i < 50; i++)
            packages.Add($"Main/Assets/BrennAssets/ScriptObject/b{i % 5}/Card{i}.data", Card.Source(i));
        packages.Add("Main/bundles.json", """[{ "path": "", "builtIn": true }]""").Build();
        using HeadlessHost host = packages.Start();
        for (int i = 0; i < 50; i++)
            AssetsManager.LoadAssetSync($"b{i % 5}/Card{i}", ResourceType.ScriptObject);
        host.Step();
        Assert.Equal(0, Allocations.Of(BrennAssets.Update, 100));

        ResourcePackage main = ResourceCore.GetInstance().MainPackage;
        Assert.Equal(0, Allocations.Of(() => main.GetAssetInfo("b1/Card1", ResourceType.ScriptObject), 100));
    }
}
