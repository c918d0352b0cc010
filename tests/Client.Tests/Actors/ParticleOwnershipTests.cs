using Engine.Particles;
using Engine.Rendering;
using Engine.Scene;
using QUON.Common;
using QUON.Resource;
using varn;

namespace Client.Tests.Actors;

/// <summary>Every effect object and every instance has exactly one owner, whatever the callbacks do.</summary>
public sealed class ParticleOwnershipTests : IDisposable
{
    private readonly GameEffects game = new();

    public void Dispose() => game.Dispose();

    [Fact]
    public void A_loaded_callback_that_throws_leaves_the_effect_with_its_instance()
    {
        ParticleInstance effect = Rent("fire");
        effect.AddLoadedCallBack(_ => throw new InvalidOperationException("broken callback"));
        game.Host.WaitUntil(() => game.Host.Entries.Any(entry => entry.Text.Contains("broken callback")));
        SceneObject copy = CopyOf(effect);
        Assert.NotSame(copy, CopyOf(Rent("fire")));
        Assert.True(copy.ActiveInTree);
    }

    [Fact]
    public void An_instance_returned_by_its_loaded_callback_holds_nothing()
    {
        ParticleInstance effect = Rent("fire");
        effect.AddLoadedCallBack(game.Manager.AddCache);
        game.Host.WaitUntil(() => !effect.root.Active);
        AssertUnused("fire");
    }

    [Fact]
    public void A_receiver_that_throws_sends_the_copy_back_hidden()
    {
        game.Loaded("fire");
        SceneObject? copy = null;
        ParticleResMgr.instance.LoadRes("fire", (_, received) => (copy = received) == null ? false : throw new InvalidOperationException());
        Assert.False(copy!.Active);
        Assert.Same(copy, CopyOf(Rent("fire")));
    }

    [Fact]
    public void After_a_forced_unload_effects_are_loaded_again_and_the_old_ones_are_not_reused()
    {
        ParticleInstance old = game.Loaded("fire");
        game.Manager.AddCache(game.Loaded("fire"));
        ResourceCore.GetInstance().MainPackage.ForceUnloadAllAssets();
        ParticleInstance next = game.Loaded("fire");
        game.Manager.AddCache(old);
        Assert.All([next, game.Loaded("fire")], effect => Assert.True(CopyOf(effect).Get<ParticleEmitter>()!.SharedMaterial != null));
    }

    [Theory]
    [InlineData(true)]
    [InlineData(false)]
    public void An_effect_goes_back_under_the_key_it_was_made_for(bool isClearedFirst)
    {
        ParticleInstance effect = game.Loaded("fire");
        SceneObject fire = CopyOf(effect);
        if (isClearedFirst)
            effect.Clear(recycleObj: false);
        effect.LoadRes("spark", useFake: false, 0);
        game.Host.WaitUntil(() => !fire.Active);
        Assert.False(CopyOf(Rent("spark")).Get<ParticleEmitter>()!.Loops);
        Assert.Same(fire, CopyOf(Rent("fire")));
    }

    [Fact]
    public void A_template_is_filed_under_the_spelling_that_asked_for_it()
    {
        ParticleResMgr.instance.GetBatchFromParticle("fire");
        bool isDone = false;
        AssetsManager.LoadAssetAsync("FIRE.template", ResourceType.Particle, _ => isDone = true);
        game.Host.WaitUntil(() => isDone);
        Assert.Null(ParticleResMgr.instance.GetParticleObj("FIRE.template"));
        Assert.Equal(10, ParticleResMgr.instance.GetParticleObj("fire")!.Get<ParticleEmitter>()!.MaxParticles);
    }

    [Fact]
    public void A_load_whose_request_is_dropped_still_answers()
    {
        ParticleInstance effect = Rent("fire");
        ParticleResMgr.instance.DestroyLoadingTask("fire");
        game.Host.WaitUntil(() => effect.rootTran.ChildCount == 1);
    }

    [Fact]
    public void Fakes_come_back_on_their_layer_and_in_one_counter()
    {
        game.Manager.AddCache(game.Loaded("fire"));
        ParticleManager.disableEffect = true;
        ParticleInstance sibling = Rent("fire"), unknown = Rent("unknown"), layered = Rent("fire", layer: 5), leaving = Rent("fire");
        leaving.AddLoadedCallBack(_ =>
        {
            game.Manager.AddCache(sibling);
            game.Manager.AddCache(leaving);
        });
        ParticleManager.disableEffect = false;
        Assert.Equal(5, CopyOf(layered).Layer);
        Assert.Equal([layered, unknown], game.Manager.GetParticleList(EParticleType.Other));
        Assert.Equal(2, game.Manager.GetParticleCount(EParticleType.Other, ParticleManager.EParticleState.State_All));

        layered.particleType = EParticleType.Scene;
        game.Manager.AddCache(layered);
        Assert.Equal([unknown], game.Manager.GetParticleList(EParticleType.Other));
    }

    [Fact]
    public void An_instance_that_was_returned_is_not_returned_again_for_its_next_owner()
    {
        game.Manager.PreLoad("fire", ParticlePrealoadType.External);
        ParticleInstance preloaded = game.Manager.GetParticleList(EParticleType.PreLoad)[0];
        game.Manager.AddCache(preloaded, 1, unFollow: false);
        game.Manager.ClearType(EParticleType.PreLoad);
        game.Manager.AddCache(preloaded);

        ParticleInstance first = Rent("spark"), second = Rent("spark");
        Assert.Same(preloaded, first);
        Assert.NotSame(first, second);
        game.Manager.UnLoadPreload();
        game.Step(2);
        Assert.True(first.root.Active);
    }

    [Theory]
    [InlineData(true)]
    [InlineData(false)]
    public void A_destroyed_instance_or_copy_leaves_no_hold(bool isWholeInstance)
    {
        ParticleInstance effect = game.Loaded("fire");
        game.Manager.AddCache(effect, 1, unFollow: false);
        EngineObject.Destroy(isWholeInstance ? effect.root : CopyOf(effect));
        game.Step(1, frames: 2);
        Assert.Empty(game.Manager.GetParticleList(EParticleType.Other));
        AssertUnused("fire");
    }

    [Fact]
    public void What_the_game_adds_to_an_effect_goes_with_it()
    {
        ParticleInstance effect = game.Loaded("fire");
        effect.root.Add<Light>();
        game.Manager.AddCache(effect);
        Assert.Null(Rent("fire").root.Get<Light>());
    }

    [Fact]
    public void Playing_and_returning_reuses_the_copy_without_allocating()
    {
        game.Manager.AddCache(game.Loaded("fire"));
        Assert.Equal(0, Allocations.Of(() =>
        {
            ParticleInstance effect = Rent("fire");
            effect.Play();
            game.Step();
            game.Manager.AddCache(effect);
        }, times: 200));
    }

    private static SceneObject CopyOf(ParticleInstance effect) => effect.rootTran.Child(0).SceneObject;

    private static void AssertUnused(string key)
    {
        ParticleResMgr.instance.ClearAllUseless();
        Assert.Null(ParticleResMgr.instance.GetParticleObj(key));
    }

    private ParticleInstance Rent(string key, int layer = 0) => game.Manager.GetParticleInstance(key, EParticleType.Other, layer)!;
}
