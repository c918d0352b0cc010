using Engine.Graphics;
using Engine.Particles;
using Engine.Rendering;
using Engine.Scene;
using QUON.Common;
using QUON.Resource;

namespace Client.Tests.Actors;

public sealed class ParticleTests
{
    [Fact]
    public void Effects_are_told_what_to_do_before_they_are_loaded()
    {
        using var game = new GameEffects();
        ParticleInstance effect = game.Manager.GetParticleInstance("fire", EParticleType.Scene, 5)!;
        effect.SetScale(2);
        effect.SetHelperColor(new Color(1, 0, 0));
        effect.Play();
        Assert.Equal(0, effect.rootTran.ChildCount);
        List<ParticleInstance> told = [];
        effect.AddLoadedCallBack(_ => Assert.Fail("Only the latest callback counts."));
        effect.AddLoadedCallBack(told.Add);
        game.Host.WaitUntil(() => told.Count > 0);
        SceneObject copy = effect.rootTran.Child(0).SceneObject;
        Assert.Equal(("fire", 5, new Vector3(2), true), (copy.Name, copy.Layer, copy.Transform.LocalScale, copy.Get<ParticleEmitter>()!.IsLiving()));
        // The quality level allows ten particles.
        Assert.Equal(10, copy.Get<ParticleEmitter>()!.MaxParticles);
        var block = new PropertyBlock();
        copy.Get<Renderer>()!.ReadBlock(block);
        Assert.Equal(1, block.GetFloat("_TintColor"));
        effect.AddLoadedCallBack(told.Add);
        Assert.Equal([effect, effect], told);

        // Its time began with the call, not with the effect.
        Assert.True(effect.Duration == 1 && effect.GetLeftTime() < 1);
        effect.Play();
        Assert.Equal(1, effect.GetLeftTime(), 3);
        effect.SetDuration(false, 2);
        game.Step(1.5f);
        Assert.Equal(0.5f, effect.GetLeftTime(), 3);
        game.Step(0.6f);
        Assert.True(effect.IsEnd());
        effect.SetDuration(true, 0);
        game.Step(5);
        Assert.Equal((false, -1), (effect.IsEnd(), effect.GetLeftTime()));

        // Given back, the copy serves the next one.
        game.Manager.AddCache(effect);
        Assert.Equal((false, "ParticleResMgr"), (copy.Active, copy.Transform.Parent!.Name));
        ParticleInstance next = game.Manager.GetParticleInstance("fire", EParticleType.UI, 0)!;
        Assert.Same(copy, next.rootTran.Child(0).SceneObject);
        Assert.Equal(Vector3.One, copy.Transform.LocalScale);
    }

    [Fact]
    public void Too_many_effects_become_stand_ins()
    {
        using var game = new GameEffects();
        ParticleManager.s_maxActiveEffect = 2;
        ParticleInstance first = game.Loaded("fire", EParticleType.Entity), second = game.Loaded("spark", EParticleType.Entity_LAST);
        ParticleInstance third = game.Manager.GetParticleInstance("fire", EParticleType.Entity, 0)!;
        Assert.Equal((false, false, true), (first.empty, second.empty, third.empty));
        Assert.False(game.Manager.GetParticleInstance("fire", EParticleType.Static, 0)!.empty);

        ParticleManager.disableEffect = true;
        Assert.Equal((true, 0), (first.empty, first.rootTran.ChildCount));
        Assert.Equal((0, 2, 2), (Count(EParticleType.Entity, 0),
            Count(EParticleType.Entity, ParticleManager.EParticleState.State_Fake), Count(EParticleType.Entity, ParticleManager.EParticleState.State_All)));
        Assert.False(game.Manager.hasFake(EParticleType.UI));
        // Its copy serves others now, and is theirs alone.
        ParticleInstance other = game.Loaded("fire", EParticleType.UI);
        first.SetHelperColor(new Color(0, 1, 0));
        var block = new PropertyBlock();
        other.rootTran.Child(0).SceneObject.Get<Renderer>()!.ReadBlock(block);
        Assert.Equal(1, block.GetFloat("_TintColor"));
        ParticleManager.disableEffect = false;
        Assert.Equal((true, false, 1), (first.empty, second.empty, second.rootTran.ChildCount));

        game.Manager.ClearType(EParticleType.Entity);
        Assert.Equal(0, Count(EParticleType.Entity, ParticleManager.EParticleState.State_All));
        Assert.False(game.Manager.GetParticleInstance("fire", EParticleType.Entity, 0)!.empty);

        ParticleManager.s_maxActiveEffect = 200;
        Assert.False(game.Loaded("spark.template").empty);
        ParticleInstance unknown = game.Manager.GetParticleInstance("unknown", EParticleType.Other, 0)!;
        Assert.Equal((true, 1), (unknown.loadFailed, Count(EParticleType.Other, ParticleManager.EParticleState.State_Failed)));
        Assert.Null(game.Manager.GetParticleInstance("", EParticleType.Other, 0));

        int Count(EParticleType type, ParticleManager.EParticleState state) => game.Manager.GetParticleCount(type, state);
    }

    [Fact]
    public void Effects_leave_when_their_time_has_come()
    {
        using var game = new GameEffects();
        ParticleInstance effect = game.Loaded("spark", EParticleType.Entity_LAST);
        Transform hand = new SceneObject("hand").Transform;
        hand.Position = new(10, 1, 5);
        effect.rootTran.SetParent(hand, keepWorld: false);
        game.Manager.AddCache(effect, 1, unFollow: true);
        Assert.Equal(("Pool_Root", hand.Position), (effect.rootTran.Parent!.Name, effect.GetPosition()));
        game.Step(0.9f);
        Assert.True(effect.root.Active);
        game.Step(0.2f);
        Assert.Equal((false, 0), (effect.root.Active, game.Manager.GetParticleCount(EParticleType.Entity_LAST, ParticleManager.EParticleState.State_All)));

        // One that ends by itself begins again as long as it is to loop.
        effect = game.Loaded("spark", EParticleType.Entity_LAST);
        effect.SetDuration(true, 0);
        effect.Play();
        var emitter = effect.rootTran.Child(0).SceneObject.Get<ParticleEmitter>()!;
        game.Step(0.1f, 35);
        Assert.True(emitter.IsLiving(below: false));
        effect.Stop(false);
        game.Step(0.1f, 2);
        Assert.False(emitter.IsLiving(below: false));

        // Emitters that lie side by side play and stop together, but the game itself plays late ones.
        Transform blast = new SceneObject("blast").Transform;
        ParticleEmitter[] parts = [.. new[] { "fire", "smoke", "late" }.Select(name => new SceneObject(name, blast).Add<ParticleEmitter>())];
        (parts[0].Loops, parts[0].Duration) = (false, 1);
        parts[2].PlaysOnActivation = false;
        parts[2].Stop(clear: true);
        effect.OnParticleLoaded("spark", blast.SceneObject);
        effect.Play();
        effect.Stop(false);
        Assert.DoesNotContain(parts, static part => part.IsLiving());
        effect.Play();
        game.Step(0.1f, 35);
        Assert.Equal([true, true, false], parts.Select(static part => part.IsLiving()));
        // The smoke went on while the fire began again.
        Assert.True(parts[1].Bounds.Extents.Y > 10);
    }

    [Fact]
    public void Each_preloaded_effect_has_a_copy_waiting()
    {
        using var game = new GameEffects();
        Transform cache = ParticleResMgr.instance.Transform;
        game.Manager.PreLoad("fire", ParticlePrealoadType.Default);
        game.Manager.PreLoad("spark", ParticlePrealoadType.Default);
        game.Host.WaitUntil(() => cache.ChildCount == 2);
        SceneObject copy = cache.Find("fire")!.SceneObject;
        Assert.False(copy.Active);
        Assert.Same(copy, ParticleResMgr.instance.GetParticleObj("fire"));
    }

    [Fact]
    public void What_nobody_shows_can_be_given_up()
    {
        using var game = new GameEffects();
        ParticleResMgr effects = ParticleResMgr.instance;
        game.Manager.PreLoad("fire", ParticlePrealoadType.Always);
        game.Manager.PreLoad("spark", ParticlePrealoadType.External);
        game.Host.WaitUntil(() => effects.GetBatchFromParticle("fire")!.isDone && effects.GetBatchFromParticle("spark")!.isDone);
        game.Step(frames: 2);
        effects.ClearAllUseless();
        Assert.NotNull(effects.GetParticleObj("spark"));
        game.Manager.UnLoadPreload();
        effects.ClearAllUseless();
        Assert.Null(effects.GetParticleObj("spark"));
        Assert.NotNull(effects.GetParticleObj("fire"));

        effects.cacheMaxCount = 2;
        effects.cacheMaxCount = -5;
        SceneObject[] copies = [.. Enumerable.Range(0, 50).Select(_ => effects.GetParticleObj("fire")!)];
        foreach (SceneObject copy in copies)
            effects.AddCache("fire", copy);
        Assert.Same(copies[^1], effects.GetParticleObj("fire"));
        effects.AddCache("fire", copies[^1]);
        game.Host.Step();
        Assert.Equal(20, copies.Count(copy => copy == null));
        game.Host.Step(frames: 2);
        Assert.Equal(48, copies.Count(copy => copy == null));
    }
}
