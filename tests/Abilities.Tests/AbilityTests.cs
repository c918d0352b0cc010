using static Abilities.Tests.Fixture;

namespace Abilities.Tests;

public sealed class AbilityTests
{
    [Fact]
    public void An_ability_runs_from_its_activation_to_its_end()
    {
        using var host = new HeadlessHost();
        AbilitySystemComponent entity = Entity();
        PlainAbilityAsset asset = AbilityAsset("run");
        asset.ActivationOwnedTags = [Tag("State.Running")];
        PlainAbilitySpec run = entity.Grant(asset);
        Assert.Same(run, entity.Grant(AbilityAsset("run")));
        var results = new List<AbilityActivateResult>();
        int ends = 0;
        run.RegisterActivateResult(results.Add);
        run.RegisterEndAbility(() => ends++);
        Assert.True(entity.TryActivateAbility("run", 1, "a"));
        Assert.False(entity.TryActivateAbility("run"));
        Assert.False(entity.TryActivateAbility("fly"));
        Assert.True(entity.HasTag(Tag("State")));
        host.Step();
        entity.TryEndAbility("run");
        entity.TryCancelAbility("run");
        host.Step();
        Assert.Equal("activate1a tick end", run.TakeCalls());
        Assert.Equal([AbilityActivateResult.Success, AbilityActivateResult.FailHasActivated], results);
        Assert.Equal((1, 1, false), (run.ActiveCount, ends, entity.HasTag(Tag("State"))));

        entity.TryActivateAbility("run");
        entity.RemoveAbility("run");
        Assert.Equal("activate end", run.TakeCalls());
        Assert.False(entity.AbilityContainer.HasAbility("run"));
    }

    [Fact]
    public void Tags_block_and_cancel_abilities()
    {
        using var host = new HeadlessHost();
        AbilitySystemComponent entity = Entity("entity", Tag("Ground"));
        PlainAbilityAsset cast = AbilityAsset("cast", "Skill.Fire"), jump = AbilityAsset("jump", "Move.Jump"), swim = AbilityAsset("swim", "Move");
        cast.BlockAbilityTags = [Tag("Move")];
        jump.CancelAbilityTags = [Tag("Skill"), Tag("Move.Jump")];
        swim.ActivationRequiredTags = [Tag("Water")];
        PlainAbilitySpec casting = entity.Grant(cast), jumping = entity.Grant(jump), swimming = entity.Grant(swim);

        Assert.Equal(AbilityActivateResult.FailTagRequirement, swimming.CanActivate());
        entity.AddFixedTag(Tag("Water"));
        Assert.Equal(AbilityActivateResult.Success, swimming.CanActivate());
        entity.TryActivateAbility("cast");
        Assert.Equal(AbilityActivateResult.FailTagRequirement, swimming.CanActivate());
        entity.TryEndAbility("cast");

        jump.BlockAbilityTags = [];
        entity.TryActivateAbility("jump");
        Assert.Equal("activate cancel", jumping.TakeCalls());
        entity.TryActivateAbility("swim");
        entity.AbilityContainer.CancelAbilitiesByTag(new GameplayTagSet(Tag("Move")));
        Assert.Equal("activate cancel", swimming.TakeCalls());
        Assert.Equal("activate end", casting.TakeCalls());
    }

    [Fact]
    public void Cost_and_cooldown_are_checked_before_activation_and_applied_by_it()
    {
        using var host = new HeadlessHost();
        AbilitySystemComponent entity = Entity();
        PlainAbilityAsset asset = AbilityAsset("bolt");
        asset.Cost = EffectAsset("cost", EffectsDurationPolicy.Instant, Change("MP", GEOperation.Minus, 30));
        asset.Cooldown = EffectAsset("cooldown", EffectsDurationPolicy.Duration);
        asset.Cooldown.Duration = 99;
        asset.Cooldown.GrantedTags = [Tag("CD.Bolt")];
        asset.CooldownTime = 2;
        PlainAbilitySpec bolt = entity.Grant(asset);
        Assert.True(entity.TryActivateAbility("bolt"));
        entity.TryEndAbility("bolt");
        Assert.Equal((20f, 2f), (entity.Current("MP"), bolt.CdEffectSpec!.Duration));
        Assert.Equal(AbilityActivateResult.FailCost, bolt.CanActivate());
        entity.SetBase("MP", 30);
        Assert.Equal(AbilityActivateResult.FailCooldown, bolt.CanActivate());
        host.Step(2);
        Assert.Equal(AbilityActivateResult.Success, bolt.CanActivate());
    }

    [Fact]
    public void Checking_a_non_instant_cost_has_no_side_effects()
    {
        using var host = new HeadlessHost();
        AbilitySystemComponent entity = Entity();
        PlainAbilityAsset asset = AbilityAsset("curse");
        asset.Cost = EffectAsset("price", EffectsDurationPolicy.Infinite, Change("MP", GEOperation.Minus, 1000));
        asset.Cost.GrantedAbilities = [new GrantedAbilityConfig
        {
            AbilityAsset = AbilityAsset("gift"),
            ActivationPolicy = GrantedAbilityActivationPolicy.WhenAdded,
        }];
        Assert.Equal(AbilityActivateResult.Success, entity.Grant(asset).CanActivate());
        Assert.False(entity.AbilityContainer.HasAbility("gift"));
    }

    [Theory]
    [InlineData(GrantedAbilityRemovePolicy.None, "end", true, false)]
    [InlineData(GrantedAbilityRemovePolicy.WhenEnd, "end", false, false)]
    [InlineData(GrantedAbilityRemovePolicy.WhenCancel, "end", true, false)]
    [InlineData(GrantedAbilityRemovePolicy.WhenCancelOrEnd, "cancel", false, false)]
    [InlineData(GrantedAbilityRemovePolicy.SyncWithEffect, "effect", false, true)]
    [InlineData(GrantedAbilityRemovePolicy.None, "effect", true, true)]
    public void A_granted_ability_is_removed_according_to_its_policy(GrantedAbilityRemovePolicy policy, string event_, bool stays, bool endsWithEffect)
    {
        using var host = new HeadlessHost();
        AbilitySystemComponent entity = Entity();
        GameplayEffectSpec gift = entity.ApplyGameplayEffectToSelf(new GameplayEffect(new InfiniteGameplayEffectData("gift", 0)
        {
            GrantedAbilities =
            [
                new GrantedAbilityConfig
                {
                    AbilityAsset = AbilityAsset("fly"),
                    AbilityLevel = 3,
                    ActivationPolicy = GrantedAbilityActivationPolicy.SyncWithEffect,
                    DeactivationPolicy = GrantedAbilityDeactivationPolicy.SyncWithEffect,
                    RemovePolicy = policy,
                },
            ],
        }))!;
        var fly = (PlainAbilitySpec)gift.GrantedAbilitySpec[0].AbilitySpec!;
        Assert.Equal((3, true), (fly.Level, fly.IsActive));
        if (event_ == "end")
            entity.TryEndAbility("fly");
        else if (event_ == "cancel")
            entity.TryCancelAbility("fly");
        else
            entity.RemoveGameplayEffect(gift);
        Assert.Equal((stays, false), (entity.AbilityContainer.HasAbility("fly"), fly.IsActive));
        Assert.Equal("activate " + (endsWithEffect ? "end" : event_), fly.TakeCalls());
    }

    [Theory]
    [InlineData("before the effect", true)]
    [InlineData("during the effect", true)]
    [InlineData("from another effect", true)]
    [InlineData("never", false)]
    public void An_effect_takes_away_only_what_it_brought(string learned, bool stays)
    {
        using var host = new HeadlessHost();
        AbilitySystemComponent entity = Entity();
        GameplayEffectAsset wings = EffectAsset("wings", EffectsDurationPolicy.Infinite);
        wings.GrantedAbilities = [new() { AbilityAsset = AbilityAsset("fly"), RemovePolicy = GrantedAbilityRemovePolicy.SyncWithEffect }];
        if (learned == "before the effect")
            entity.Grant(AbilityAsset("fly"));
        GameplayEffectSpec effect = entity.ApplyGameplayEffectToSelf(new GameplayEffect(wings))!;
        if (learned == "during the effect")
            entity.Grant(AbilityAsset("fly"));
        if (learned == "from another effect")
            entity.ApplyGameplayEffectToSelf(new GameplayEffect(wings));
        entity.RemoveGameplayEffect(effect);
        Assert.Equal(stays, entity.AbilityContainer.HasAbility("fly"));
        entity.ClearGameplayEffect();
        Assert.Equal(stays && learned != "from another effect", entity.AbilityContainer.HasAbility("fly"));
    }

    [Fact]
    public void A_callback_may_grant_abilities_while_all_are_cancelled()
    {
        using var host = new HeadlessHost();
        AbilitySystemComponent entity = Entity();
        PlainAbilitySpec a = entity.Grant(AbilityAsset("a")), b = entity.Grant(AbilityAsset("b"));
        a.RegisterCancelAbility(() => entity.Grant(AbilityAsset("c")));
        a.TryActivateAbility();
        b.TryActivateAbility();
        GASLog.IsLog = true;
        entity.AbilityContainer.CancelAllAbilities();
        Assert.Equal((false, false), (a.IsActive, b.IsActive));
        Assert.Equal(2, host.Entries.Count(entry => entry.Text.EndsWith("】=entity  by  中断全部技能")));
    }

    [Fact]
    public void An_asset_that_names_the_wrong_class_is_an_error()
    {
        using var host = new HeadlessHost();
        AbilitySystemComponent entity = Entity();
        entity.Init(null, null, [null!, AbilityAsset("good")], 1);
        Assert.True(entity.AbilityContainer.HasAbility("good"));
        Assert.Throws<MissingMethodException>(() => entity.Init(null, null, [DataObject.Create<WrongAsset>()], 1));
        Assert.Equal(
            [
                "[MIR] Try To Grant a NULL Ability!",
                "[MIR] 创建能力失败: 请检查AbilityAsset实现类'Abilities.Tests.AbilityTests+WrongAsset'中的AbilityType()方法是否正确返回了能力类型(当前为'Abilities.Tests.AbilityTests')。",
            ],
            host.Entries.Select(entry => entry.Text));
    }

    [Fact]
    public void An_ability_whose_tick_throws_stops_neither_the_other_abilities_nor_the_effects()
    {
        using var host = new HeadlessHost();
        AbilitySystemComponent entity = Entity();
        PlainAbilitySpec broken = entity.Grant(AbilityAsset("broken")), run = entity.Grant(AbilityAsset("run"));
        broken.Ticked = () => throw new InvalidOperationException("broken");
        broken.TryActivateAbility();
        run.TryActivateAbility();
        entity.ApplyGameplayEffectToSelf(Timed("stun", 1));
        host.Step(0.5f, 4);
        Assert.Equal("activate tick tick tick tick", run.TakeCalls());
        Assert.False(entity.HasTag(Tag("State.stun")));
    }

    [Fact]
    public void Removing_an_ability_that_repeats_itself_stops_it()
    {
        using var host = new HeadlessHost();
        AbilitySystemComponent entity = Entity();
        PlainAbilityAsset asset = AbilityAsset("attack");
        asset.ActivationOwnedTags = [Tag("State.Attacking")];
        PlainAbilitySpec attack = entity.Grant(asset);
        attack.RegisterEndAbility(() => entity.TryActivateAbility("attack"));
        attack.TryActivateAbility();
        entity.RemoveAbility("attack");
        Assert.Equal((false, false), (attack.IsActive, entity.HasTag(Tag("State.Attacking"))));
    }

    [Fact]
    public void An_ability_that_its_own_tags_interrupt_neither_runs_nor_costs_anything()
    {
        using var host = new HeadlessHost();
        AbilitySystemComponent entity = Entity();
        PlainAbilityAsset asset = AbilityAsset("cast");
        asset.ActivationOwnedTags = [Tag("State.Casting")];
        asset.Cost = EffectAsset("cost", EffectsDurationPolicy.Instant, Change("MP", GEOperation.Minus, 5));
        PlainAbilitySpec cast = entity.Grant(asset);
        entity.ApplyGameplayEffectToSelf(new GameplayEffect(new InfiniteGameplayEffectData("silence", 0)
        {
            OngoingRequiredTags = [Tag("State.Casting")],
            CueOnActivate = [DelegateCue.Make(_ => entity.TryCancelAbility("cast"))],
        }));
        entity.TryActivateAbility("cast");
        Assert.NotEqual("activate", cast.Calls[^1]);
        Assert.Equal(50, entity.Current("MP"));
    }

    [Fact]
    public void An_entity_keeps_its_own_ability_when_an_effect_grants_it_for_one_run()
    {
        using var host = new HeadlessHost();
        AbilitySystemComponent entity = Entity();
        entity.Grant(AbilityAsset("flee"));
        GameplayEffectAsset panic = EffectAsset("panic", EffectsDurationPolicy.Infinite);
        panic.GrantedAbilities = [new() { AbilityAsset = AbilityAsset("flee"), RemovePolicy = GrantedAbilityRemovePolicy.WhenEnd }];
        entity.ApplyGameplayEffectToSelf(GameplayEffectCache.GetOrCreate(panic));
        Assert.True(entity.TryActivateAbility("flee"));
        entity.TryEndAbility("flee");
        Assert.True(entity.AbilityContainer.HasAbility("flee"));
    }

    [Fact]
    public void An_ability_that_is_granted_again_forgets_the_former_effect_and_its_definition()
    {
        using var host = new HeadlessHost();
        AbilitySystemComponent entity = Entity();
        PlainAbilityAsset flee = AbilityAsset("flee");
        WeakReference[] former = [.. Enumerable.Range(0, 10).SelectMany(_ => ApplyAndRemove())];
        host.Step();
        GC.Collect();
        Assert.InRange(former.Count(item => item.IsAlive), 0, 2);

        WeakReference[] ApplyAndRemove()
        {
            GameplayEffectAsset aura = EffectAsset("aura", EffectsDurationPolicy.Infinite);
            aura.GrantedAbilities = [new() { AbilityAsset = flee, RemovePolicy = GrantedAbilityRemovePolicy.WhenEnd }];
            GameplayEffectSpec spec = entity.ApplyGameplayEffectToSelf(GameplayEffectCache.GetOrCreate(aura))!;
            entity.RemoveGameplayEffect(spec);
            return [new(spec), new(aura)];
        }
    }

    private sealed class WrongAsset : AbilityAssetT<AbilityTests>;
}
