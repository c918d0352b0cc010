using static Abilities.Tests.Fixture;

namespace Abilities.Tests;

/// <summary>A pooled entity is switched off and on again for its next use.</summary>
public sealed class LifeTests
{
    [Fact]
    public void A_panel_shows_the_current_attributes_in_every_life_of_an_entity()
    {
        using var host = new HeadlessHost();
        AbilitySystemComponent entity = Entity();
        float shown = 0;
        entity.GameplayEffectContainer.RegisterOnGameplayEffectContainerIsDirty(() => shown = entity.Current("ATK"));
        for (int life = 1; life <= 2; life++)
        {
            GameplayEffectSpec buff = entity.ApplyGameplayEffectToSelf(Buff("ATK", GEOperation.Add, 5))!;
            Assert.Equal((life, 15f), (life, shown));
            entity.RemoveGameplayEffect(buff);
            Assert.Equal((life, 10f), (life, shown));
            Recycle(entity);
        }
    }

    [Fact]
    public void A_killing_blow_is_noticed_in_every_life_of_an_entity()
    {
        using var host = new HeadlessHost();
        AbilitySystemComponent enemy = Entity();
        int deaths = 0;
        enemy.AttrSet<AS_Fight>()!["HP"]!.RegisterPostBaseValueChange((hp, _, _) => deaths += hp.CurrentValue <= 0 ? 1 : 0);
        enemy.ApplyGameplayEffectToSelf(Hit(100));
        Assert.Equal(1, deaths);

        Recycle(enemy);
        enemy.SetBase("HP", 100);
        deaths = 0;
        enemy.ApplyGameplayEffectToSelf(Hit(100));
        Assert.Equal(1, deaths);
    }

    [Fact]
    public void An_ability_that_switches_its_owner_off_starts_no_cooldown_in_the_next_life()
    {
        using var host = new HeadlessHost();
        AbilitySystemComponent entity = Entity();
        DeadlyAsset explode = Deadly("explode");
        explode.CooldownTime = 30;
        explode.Cooldown = EffectAsset("cooldown", EffectsDurationPolicy.Duration);
        explode.Cooldown.GrantedTags = [Tag("State.Cooldown")];
        entity.Init(null, null, [explode], 1);
        entity.TryActivateAbility("explode");
        AssertNextLifeIsFresh(entity);
    }

    [Fact]
    public void An_effect_that_grants_a_deadly_ability_does_not_reach_the_next_life()
    {
        using var host = new HeadlessHost();
        AbilitySystemComponent entity = Entity();
        GameplayEffectAsset doom = EffectAsset("doom", EffectsDurationPolicy.Infinite);
        doom.GrantedTags = [Tag("State.Doomed")];
        doom.GrantedAbilities = [new() { AbilityAsset = Deadly("die"), ActivationPolicy = GrantedAbilityActivationPolicy.WhenAdded }];
        entity.ApplyGameplayEffectToSelf(new GameplayEffect(doom));
        AssertNextLifeIsFresh(entity);
    }

    [Fact]
    public void Overflow_effects_behind_a_killing_one_do_not_reach_the_next_life()
    {
        using var host = new HeadlessHost();
        AbilitySystemComponent entity = Entity();
        GameplayEffectAsset burst = EffectAsset("burst", EffectsDurationPolicy.Instant), stun = EffectAsset("stun", EffectsDurationPolicy.Infinite);
        burst.CueOnExecute = [DelegateCue.Make(_ => entity.SceneObject.Active = false)];
        stun.GrantedTags = [Tag("State.Stun")];
        GameplayEffect burn = EffectApplicationTests.Stacking(1, more: stacking => stacking.overflowEffects = [burst, stun]);
        entity.ApplyGameplayEffectToSelf(burn);
        entity.ApplyGameplayEffectToSelf(burn);
        AssertNextLifeIsFresh(entity);
    }

    [Fact]
    public void A_curse_that_returns_when_it_is_removed_does_not_reach_the_next_life()
    {
        using var host = new HeadlessHost();
        AbilitySystemComponent entity = Entity();
        GameplayEffect? curse = null;
        curse = new GameplayEffect(new InfiniteGameplayEffectData("curse", 0)
        {
            GrantedTags = [Tag("State.Cursed")],
            CueOnRemove = [DelegateCue.Make(_ => entity.ApplyGameplayEffectToSelf(curse))],
        });
        entity.ApplyGameplayEffectToSelf(curse);
        entity.SceneObject.Active = false;
        AssertNextLifeIsFresh(entity);
    }

    [Theory]
    [InlineData("recover")]
    [InlineData("attack")]
    public void An_ability_that_starts_when_another_is_cancelled_does_not_reach_the_next_life(string started)
    {
        using var host = new HeadlessHost();
        AbilitySystemComponent entity = Entity();
        entity.Grant(AbilityAsset("recover"));
        entity.Grant(AbilityAsset("attack")).RegisterCancelAbility(() => entity.TryActivateAbility(started));
        entity.TryActivateAbility("attack");
        entity.SceneObject.Active = false;
        AssertNextLifeIsFresh(entity);
    }

    [Fact]
    public void A_cancel_listener_that_throws_does_not_carry_effects_and_abilities_into_the_next_life()
    {
        using var host = new HeadlessHost();
        AbilitySystemComponent entity = Entity();
        entity.Grant(AbilityAsset("jump")).RegisterCancelAbility(() => throw new InvalidOperationException("jump"));
        entity.Grant(AbilityAsset("run"));
        entity.TryActivateAbility("jump");
        entity.TryActivateAbility("run");
        entity.ApplyGameplayEffectToSelf(Timed("stun", 100));
        entity.SceneObject.Active = false;
        AssertNextLifeIsFresh(entity);
    }

    [Fact]
    public void An_entity_that_is_enabled_while_it_is_being_disabled_goes_on()
    {
        using var host = new HeadlessHost();
        AbilitySystemComponent entity = Entity();
        entity.Grant(AbilityAsset("hide")).RegisterCancelAbility(() => entity.SceneObject.Active = true);
        entity.TryActivateAbility("hide");
        entity.SceneObject.Active = false;
        Assert.True(entity.SceneObject.Active);
        entity.ApplyGameplayEffectToSelf(Timed("stun", 1));
        host.Step(0.5f, 4);
        Assert.Empty(entity.GameplayEffectContainer.GameplayEffects());
    }

    [Fact]
    public void What_a_listener_gives_an_entity_after_its_death_does_not_reach_the_next_life()
    {
        using var host = new HeadlessHost();
        AbilitySystemComponent entity = Entity();
        AttributeBase health = entity.AttrSet<AS_Fight>()!["HP"]!;
        health.RegisterPostCurrentValueChange((_, _, _) => entity.SceneObject.Active = false);
        health.RegisterPostCurrentValueChange((_, _, _) => entity.ApplyGameplayEffectToSelf(Timed("rage", 100)));
        entity.ApplyGameplayEffectToSelf(Hit(100));
        AssertNextLifeIsFresh(entity);
    }

    [Theory]
    [InlineData(true)]
    [InlineData(false)]
    public void The_next_owner_can_prepare_an_entity_in_the_frame_of_its_death(bool isHiddenFirst)
    {
        using var host = new HeadlessHost();
        AbilitySystemComponent entity = Entity();
        entity.SceneObject.Active = !isHiddenFirst;
        entity.SceneObject.Recycle();
        entity.ApplyGameplayEffectToSelf(Buff("ATK", GEOperation.Add, 100));
        // Its pool hands it out.
        entity.SceneObject.BeginLife();
        entity.ApplyGameplayEffectToSelf(Buff("ATK", GEOperation.Add, 5));
        entity.SceneObject.Active = true;
        Assert.Equal(15, entity.Current("ATK"));
    }

    [Fact]
    public void A_projectile_that_arrives_after_its_target_died_does_not_reach_the_next_life()
    {
        using var host = new HeadlessHost();
        AbilitySystemComponent entity = Entity();
        entity.SceneObject.Recycle();
        host.Step();
        entity.ApplyGameplayEffectToSelf(Timed("burn", 100));
        AssertNextLifeIsFresh(entity);

        // But a game may prepare the next life when it returns the entity.
        entity.SceneObject.Recycle();
        entity.Init(null, null, null, 1);
        entity.ApplyGameplayEffectToSelf(Buff("ATK", GEOperation.Add, 5));
        entity.SceneObject.Active = true;
        Assert.Equal(15, entity.Current("ATK"));
    }

    [Fact]
    public void An_entity_can_be_prepared_in_its_pool()
    {
        using var host = new HeadlessHost();
        AbilitySystemComponent entity = Entity();
        PlainAbilityAsset regenerate = AbilityAsset("regenerate");
        regenerate.DoCostImmediately = true;
        regenerate.Cost = EffectAsset("cost", EffectsDurationPolicy.Instant, Change("MP", GEOperation.Minus, 5));
        entity.Grant(regenerate);
        GameplayEffectAsset birth = EffectAsset("birth", EffectsDurationPolicy.Infinite, Change("ATK", GEOperation.Add, 5));
        birth.OngoingRequiredTags = [Tag("Ready")];
        birth.GrantedAbilities = [new() { AbilityAsset = AbilityAsset("cry"), ActivationPolicy = GrantedAbilityActivationPolicy.SyncWithEffect }];
        entity.SceneObject.Active = false;
        host.Step();
        Assert.True(entity.TryActivateAbility("regenerate"));
        GameplayEffectSpec effect = entity.ApplyGameplayEffectToSelf(new GameplayEffect(birth))!;
        entity.AddFixedTag(Tag("Ready"));
        entity.SceneObject.Active = true;
        Assert.Equal((true, 15f, 45f), (effect.IsActive, entity.Current("ATK"), entity.Current("MP")));
        Assert.Equal(["regenerate", "cry"], entity.AbilityContainer.AbilitySpecs().Values.Where(ability => ability.IsActive).Select(ability => ability.Ability.Name));
    }

    [Fact]
    public void A_cue_of_a_running_ability_ends_with_the_entity_s_life()
    {
        using var host = new HeadlessHost();
        AbilitySystemComponent entity = Entity();
        TimelineAbilityAsset asset = Timeline(50);
        var glow = DataObject.Create<RecordingCue>();
        asset.DurationalCues.Add(new() { clipEvents = [new() { startFrame = 1, durationFrame = 100, cue = glow }] });
        entity.GrantAbility(new TimelineAbility(asset)).TryActivateAbility();
        host.Step(0.05f);
        Recycle(entity);
        Recycle(entity);
        Assert.Equal("speed1 add tick remove", glow.TakeCalls());
    }

    [Fact]
    public void A_destroyed_entity_keeps_none_of_its_targets_in_memory()
    {
        using var host = new HeadlessHost();
        AbilitySystemComponent entity = Entity();
        var strike = (TimelineAbilitySpec)entity.GrantAbility(new TimelineAbility(Timeline(50)));
        strike.TryActivateAbility(entity);
        WeakReference target = AimAndKill();
        EngineObject.DestroyNow(entity.SceneObject);
        host.Step(1, 61);
        GC.Collect();
        Assert.Equal((false, 0), (target.IsAlive, strike.AbilityArguments.Length));

        WeakReference AimAndKill()
        {
            AbilitySystemComponent enemy = Entity();
            strike.SetAbilityTarget(enemy);
            Assert.Same(enemy, strike.Target);
            EngineObject.DestroyNow(enemy.SceneObject);
            return new WeakReference(enemy);
        }
    }

    [Fact]
    public void A_destroyed_entity_s_projectile_can_ask_for_its_ability_and_target()
    {
        using var host = new HeadlessHost();
        TimelineAbilitySpec shot = ShootAndDie();
        GameplayAbilitySystem.GAS.Pause();
        host.Step(1, 90);
        GameplayAbilitySystem.GAS.Unpause();
        host.Step(1, 10);
        GC.Collect();
        Assert.Equal([shot.Target!, 5f], shot.AbilityArguments);
        Assert.Equal(100, shot.Target!.Current("HP"));
        Assert.Same(shot, shot.Owner.AbilityContainer.AbilitySpecs()[shot.Ability.Name]);

        static TimelineAbilitySpec ShootAndDie()
        {
            AbilitySystemComponent archer = Entity(), enemy = Entity();
            var shot = (TimelineAbilitySpec)archer.GrantAbility(new TimelineAbility(Timeline(50)));
            shot.SetAbilityTarget(enemy);
            shot.TryActivateAbility(enemy, 5f);
            EngineObject.DestroyNow(archer.SceneObject);
            EngineObject.DestroyNow(enemy.SceneObject);
            return shot;
        }
    }

    private static DeadlyAsset Deadly(string name)
    {
        var asset = DataObject.Create<DeadlyAsset>();
        asset.UniqueName = name;
        return asset;
    }

    /// <summary>Returns the entity to its pool and takes it out again.</summary>
    private static void Recycle(AbilitySystemComponent entity)
    {
        entity.SceneObject.Active = false;
        entity.SceneObject.Active = true;
    }

    private static void AssertNextLifeIsFresh(AbilitySystemComponent entity)
    {
        Assert.False(entity.SceneObject.Active);
        entity.SceneObject.Active = true;
        Assert.Empty(entity.GameplayEffectContainer.GameplayEffects());
        Assert.False(entity.HasTag(Tag("State")));
        Assert.DoesNotContain(entity.AbilityContainer.AbilitySpecs().Values, ability => ability.IsActive);
    }

    internal sealed class DeadlyAsset : AbilityAssetT<DeadlyAbility>;

    /// <summary>Switches its owner off as soon as it starts.</summary>
    internal sealed class DeadlyAbility(AbilityAsset asset) : AbstractAbility<DeadlyAsset>(asset)
    {
        public override AbilitySpec CreateSpec(AbilitySystemComponent owner) => new Spec(this, owner);

        private sealed class Spec(DeadlyAbility ability, AbilitySystemComponent owner) : AbilitySpec<DeadlyAbility>(ability, owner)
        {
            public override void ActivateAbility(params object[] args) => Owner.SceneObject.Active = false;

            public override void CancelAbility() { }

            public override void EndAbility() { }
        }
    }
}
