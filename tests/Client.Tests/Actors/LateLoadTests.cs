using BrennAsset;
using Client.Tests.Resources;
using Engine.Application;
using Engine.Hosting;
using QUON.Common;
using QUON.Resource;
using Services;
using Services.Files;
using varn;
using static Client.Tests.Actors.GameActors;

namespace Client.Tests.Actors;

/// <summary>Builds whose loads are held up by something outside the actors.</summary>
public sealed class LateLoadTests
{
    [Fact]
    public void A_throwing_callback_on_a_shared_request_leaves_no_build_waiting()
    {
        using var game = new GameActors();
        AssetsManager.LoadAssetAsync("hero", ResourceType.Character_Bone, _ => throw new InvalidOperationException());
        AssetsManager.LoadAssetAsync("knight", ResourceType.ModelTemplate, _ => throw new InvalidOperationException());
        CharacterInstance character = Request(Look());
        SimpleEntity entity = SimpleEntity.Create("knight", Vector3.Zero);
        game.Host.WaitUntil(() => character.loadSuccessed && entity.IsReady());
    }

    [Fact]
    public void Builds_wait_out_a_failing_download_and_those_removed_meanwhile_hold_nothing()
    {
        using LocalServices services = LocalServices.Start();
        using var packages = new GamePackages { Address = services.Address + FileService.PathOf("").TrimEnd('/') };
        services.Files.Folder = packages.Server;
        services.Files.Fault = static _ => new() { Status = 404 };
        foreach (var (path, content) in ActorContent.Files())
            packages.Add(path, content);
        packages.Add("Main/bundles.json", "[]").Build();
        using HeadlessHost host = packages.Start();
        EveryFrame(static () => MgrBase.UpdateAll(Time.Delta));
        Bridge_AOT.RemoveActorFxFunc = static _ => { };

        List<string> calls = [];
        CharacterInstance removed = Request(Look("wide")), broken = Request(Look(skeleton: "broken"));
        SimpleEntity destroyed = SimpleEntity.Create("knight", Vector3.Zero, LoadCallBack: _ => calls.Add("destroyed"), aSync: false);
        removed.AddLoadedCallBack(() => calls.Add("removed"));
        broken.AddLoadedFailCallBack(() => calls.Add("broken"));
        host.WaitUntil(() => host.Entries.Any(entry => entry.Text.Contains("download failed retry")));
        ActorManager.Instance.RemoveInstance(removed);
        SimpleEntity.Destroy(destroyed);
        Unload();

        CharacterInstance character = Request(Look());
        character.AddLoadedCallBack(() => calls.Add("character"));
        SimpleEntity entity = SimpleEntity.Create("knight", Vector3.Zero, LoadCallBack: _ => calls.Add("entity"));
        host.Step(0.1f);
        Assert.Empty(calls);
        services.Files.Fault = null;
        host.WaitUntil(() =>
        {
            host.Step(0.1f);
            return calls.Count == 3;
        });
        Assert.Equal(["broken", "character", "entity"], calls.Order());
        Assert.True(entity.IsReady() && PartOf(character, EActorElementType.Actor_Body) != null);

        ActorManager.Instance.RemoveInstance(character);
        SimpleEntity.Destroy(entity);
        Unload();
        Assert.Empty(HeldKeys);
        host.WaitUntil(() => BrennAssets.GetDefaultPackage()!.GetAssetSystemImpl()!.AssetRequests.Count == 0);
    }
}
