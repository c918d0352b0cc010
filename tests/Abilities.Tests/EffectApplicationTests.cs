using static Abilities.Tests.Fixture;

namespace Abilities.Tests;

public sealed class EffectApplicationTests
{
    [Fact]
    public void An_instant_effect_changes_base_values_and_records_the_caster()
    {
        using var host = new HeadlessHost();
        AbilitySystemComponent attacker = Entity("attacker"), target = Entity("target");
        GameplayEffectSpec hit = Hit(30).CreateSpec();
        (hit.IsCrit, hit.CasterId) = (true, 7);
        Assert.Null(attacker.ApplyGameplayEffectTo(hit, target));
        Assert.Equal((70f, 70f), (target.Base("HP"), target.Current("HP")));
        AttributeValue value = target.GetAttributeAttributeValue("AS_Fight", "HP")!.Value;
        Assert.Equal((true, 7, "hit"), (value.IsCrit, value.CasterEntityId, value.GameplayEffectName));
        Assert.Empty(target.GameplayEffectContainer.GameplayEffects());
        Assert.Equal(5, attacker.ApplyGameplayEffectTo(Buff("ATK", GEOperation.Add, 1), target, 5)!.Level);
    }

    [Fact]
    public void A_modifier_that_fails_leaves_those_before_it_applied()
    {
        using var host = new HeadlessHost();
        AbilitySystemComponent entity = Entity();
        GameplayEffect Instant(string attribute, GEOperation operation) =>
            new(new InstantGameplayEffectData("bad") { Modifiers = [Change("HP", GEOperation.Minus, 1), Change(attribute, operation, 1)] });
        Assert.Equal("Unsupported operation.",
            Assert.Throws<InvalidOperationException>(() => entity.ApplyGameplayEffectToSelf(Instant("Rage", GEOperation.Override))).Message);
        Assert.Equal(
            "[MIR] Instant GameplayEffect Can Only Modify Stacking Mode Attribute! But AS_Fight.Slow is MinValueOnly",
            Assert.Throws<InvalidOperationException>(() => entity.ApplyGameplayEffectToSelf(Instant("Slow", GEOperation.Override))).Message);
        Assert.Equal(98, entity.Base("HP"));
    }

    [Theory]
    [InlineData("Target", "", 0, "Target.Ground", true)]
    [InlineData("Target.Ground", "", 0, "Target", false)]
    [InlineData("", "State", 0, "State.Debuff", false)]
    [InlineData("", "State.Debuff", 0, "State", true)]
    [InlineData("", "", 5, "Any", false)]
    [InlineData("", "", 5.1, "Any", true)]
    public void Required_tags_immunity_and_the_counter_attribute_can_reject_an_effect(string required,
        string immunity, float counter, string carried, bool accepted)
    {
        using var host = new HeadlessHost();
        AbilitySystemComponent target = Entity("target", Tag(carried));
        GameplayEffectAsset asset = EffectAsset("effect", EffectsDurationPolicy.Infinite);
        asset.ApplicationRequiredTags = required.Length > 0 ? [Tag(required)] : [];
        asset.ApplicationImmunityTags = immunity.Length > 0 ? [Tag(immunity)] : [];
        asset.CounterValue = counter;
        int changes = 0;
        target.GameplayEffectContainer.RegisterOnGameplayEffectContainerIsDirty(() => changes++);
        Assert.Equal(accepted, target.ApplyGameplayEffectToSelf(new GameplayEffect(asset)) != null);
        Assert.Equal((accepted ? 1 : 0, accepted ? 1 : 0), (target.GameplayEffectContainer.GameplayEffects().Count, changes));
    }

    [Fact]
    public void Each_application_is_logged_while_logging_is_enabled()
    {
        using var host = new HeadlessHost();
        AbilitySystemComponent a = Entity("a"), b = Entity("b", Tag("Immune"));
        GASLog.IsLog = true;
        a.ApplyGameplayEffectTo(new GameplayEffect(new InstantGameplayEffectData("hit")), b);
        a.ApplyGameplayEffectTo(new GameplayEffect(new InstantGameplayEffectData("hit") { ApplicationImmunityTags = [Tag("Immune")] }), b);
        GameplayEffect stacking = Stacking(3, StackingType.AggregateBySource);
        a.ApplyGameplayEffectTo(stacking, b);
        a.ApplyGameplayEffectTo(stacking, b);
        const string Start = "<color=#0BFFC5>[GAS]</color><color=#fff200>ApplyEffectSpec</color>  ";
        Assert.Equal(
            [
                Start + "[hit]  【Source】= a   【Target】=b 【Instant】",
                Start + "[hit]  【Source】= a   【Target】=b  <color=#FF0000>【失败】</color>：目标包含任意ImmunityTags",
                Start + "[poison]  【Source】= a   【Target】=b【Duration】  新增堆叠【Poison】 堆叠类型【BySource】",
                Start + "[poison]  【Source】= a   【Target】=b【Duration】  堆叠【Poison】已刷新【BySource】",
            ],
            host.Entries.Select(entry => entry.Text));
    }

    [Fact]
    public void An_effect_is_active_only_with_the_tags_that_it_needs()
    {
        using var host = new HeadlessHost();
        AbilitySystemComponent entity = Entity();
        GameplayEffectSpec rage = entity.ApplyGameplayEffectToSelf(new GameplayEffect(new DurationalGameplayEffectData("rage", 0, 1)
        {
            OngoingRequiredTags = [Tag("Angry")],
            Modifiers = [Change("ATK", GEOperation.Add, 5)],
        }))!;
        host.Step(0.6f, 3);
        Assert.False(rage.IsActive);
        entity.AddFixedTag(Tag("Angry"));
        Assert.Equal(15, entity.Current("ATK"));
        host.Step(0.6f);
        entity.RemoveFixedTag(Tag("Angry"));
        Assert.Equal(10, entity.Current("ATK"));
        entity.AddFixedTag(Tag("Angry"));
        Assert.Equal(1, rage.DurationRemaining);
    }

    [Fact]
    public void An_effect_removes_others_by_their_tags()
    {
        using var host = new HeadlessHost();
        AbilitySystemComponent entity = Entity();
        GameplayEffect Marked(string asset, string granted) => new(new InfiniteGameplayEffectData("marked", 0)
        {
            AssetTags = asset.Length > 0 ? [Tag(asset)] : [],
            GrantedTags = granted.Length > 0 ? [Tag(granted)] : [],
            RemoveGameplayEffectsWithTags = [Tag("State")],
        });
        entity.ApplyGameplayEffectToSelf(Marked("State.Debuff.Stun", ""));
        entity.ApplyGameplayEffectToSelf(Marked("Other", "State.Slow"));
        Assert.Equal(["Other"], entity.GameplayEffectContainer.GameplayEffects().Select(spec => spec.GameplayEffect.TagContainer.AssetTags.Tags[0].Name));
        entity.ApplyGameplayEffectToSelf(new GameplayEffect(new InstantGameplayEffectData("cleanse") { RemoveGameplayEffectsWithTags = [Tag("State")] }));
        Assert.Empty(entity.GameplayEffectContainer.GameplayEffects());
        Assert.False(entity.HasTag(Tag("State")));
    }

    [Fact]
    public void An_effect_that_a_cue_removes_at_once_leaves_nothing_behind()
    {
        using var host = new HeadlessHost();
        AbilitySystemComponent entity = Entity();
        var effect = new GameplayEffect(new InfiniteGameplayEffectData("short", 0)
        {
            GrantedTags = [Tag("X")],
            GrantedAbilities = [new GrantedAbilityConfig { AbilityAsset = AbilityAsset("gift"), RemovePolicy = GrantedAbilityRemovePolicy.SyncWithEffect }],
            CueOnAdd = [DelegateCue.Make(cue => cue.sourceGameplayEffectSpec!.RemoveSelf())],
        });
        Assert.Null(entity.ApplyGameplayEffectToSelf(effect));
        Assert.Empty(entity.GameplayEffectContainer.GameplayEffects());
        Assert.False(entity.HasTag(Tag("X")));
        Assert.False(entity.AbilityContainer.HasAbility("gift"));
    }

    [Fact]
    public void Clearing_leaves_no_effects_that_are_added_during_the_clear()
    {
        using var host = new HeadlessHost();
        AbilitySystemComponent entity = Entity();
        GameplayEffect last = Buff("ATK", GEOperation.Add, 1);
        GameplayEffect? again = null;
        entity.ApplyGameplayEffectToSelf(new GameplayEffect(new InfiniteGameplayEffectData("first", 0)
        {
            CueOnRemove = [DelegateCue.Make(_ => entity.ApplyGameplayEffectToSelf(last))],
        }));
        entity.ClearGameplayEffect();
        Assert.Equal(10, entity.Current("ATK"));

        again = new GameplayEffect(new InfiniteGameplayEffectData("again", 0)
        {
            CueOnRemove = [DelegateCue.Make(_ => entity.ApplyGameplayEffectToSelf(again))],
        });
        entity.ApplyGameplayEffectToSelf(again);
        entity.ClearGameplayEffect();
        Assert.Empty(entity.GameplayEffectContainer.GameplayEffects());
    }

    [Fact]
    public void Durational_cues_follow_the_lifecycle_of_their_effect()
    {
        using var host = new HeadlessHost();
        AbilitySystemComponent entity = Entity("entity", Tag("A"));
        var cue = DataObject.Create<RecordingCue>();
        cue.RequiredTags = [Tag("A")];
        cue.ImmunityTags = [Tag("B")];
        var effect = new GameplayEffect(new DurationalGameplayEffectData("glow", 0, 0.15f) { CueDurational = [cue], OngoingRequiredTags = [Tag("A")] });
        entity.ApplyGameplayEffectToSelf(effect);
        host.Step(0.1f, 2);
        Assert.Equal("add activate tick tick deactivate remove", cue.TakeCalls());
        entity.AddFixedTag(Tag("B"));
        entity.ApplyGameplayEffectToSelf(effect);
        Assert.Equal("", cue.TakeCalls());
    }

    [Theory]
    [InlineData(AttributeTriggerCompareType.Value, 60, true)]
    [InlineData(AttributeTriggerCompareType.Value, 40, false)]
    [InlineData(AttributeTriggerCompareType.Percent, 1.2, true)]
    [InlineData(AttributeTriggerCompareType.Percent, 0.8, false)]
    public void A_crossed_threshold_applies_effects_and_grants_abilities(AttributeTriggerCompareType compared, float limit, bool crossed)
    {
        using var host = new HeadlessHost();
        AbilitySystemComponent attacker = Entity("attacker"), target = Entity("target");
        GameplayEffectAsset hit = EffectAsset("hit", EffectsDurationPolicy.Instant, Change("HP", GEOperation.Minus, 50));
        hit.TriggerCompareType = compared;
        hit.than = GETAttributeTriggerthan.LessThan;
        hit.thanValue = limit;
        (hit.TriggerAttributeName, hit.TriggerPercentAttributeName) = ("AS_Fight.HP", "AS_Fight.MP");
        hit.SourceThanExecution = [EffectAsset("joy", EffectsDurationPolicy.Infinite)];
        hit.OwnerThanExecution = [EffectAsset("fear", EffectsDurationPolicy.Infinite)];
        hit.OwnerThanAbility = [AbilityAsset("flee")];
        attacker.ApplyGameplayEffectTo(new GameplayEffect(hit), target);
        Assert.Equal(crossed ? 1 : 0, attacker.GameplayEffectContainer.GameplayEffects().Count);
        Assert.Equal(crossed ? attacker : null, target.GameplayEffectContainer.GameplayEffects().SingleOrDefault()?.Source);
        Assert.Equal(crossed, target.AbilityContainer.AbilitySpecs().GetValueOrDefault("flee")?.IsActive ?? false);

        target.SetBase("MP", 0);
        attacker.ApplyGameplayEffectTo(new GameplayEffect(hit), target);
        Assert.Equal(compared == AttributeTriggerCompareType.Percent, host.Entries.Any(entry => entry.Text.Contains("=0，无法作为百分比分母")));
    }

    [Fact]
    public void A_killing_blow_applies_its_threshold_effects_to_the_source_only()
    {
        using var host = new HeadlessHost();
        AbilitySystemComponent attacker = Entity("attacker"), target = Entity("target");
        target.AttrSet<AS_Fight>()!["HP"]!.RegisterPostCurrentValueChange((_, _, hp) => target.SceneObject.Active = hp > 0);
        GameplayEffectAsset blow = EffectAsset("blow", EffectsDurationPolicy.Instant, Change("HP", GEOperation.Minus, 100));
        blow.TriggerCompareType = AttributeTriggerCompareType.Value;
        blow.TriggerAttributeName = "AS_Fight.HP";
        blow.than = GETAttributeTriggerthan.LessThan;
        blow.thanValue = 30;
        blow.SourceThanExecution = [EffectAsset("joy", EffectsDurationPolicy.Infinite)];
        blow.OwnerThanExecution = [EffectAsset("fear", EffectsDurationPolicy.Infinite)];
        blow.OwnerThanAbility = [AbilityAsset("flee")];
        attacker.ApplyGameplayEffectTo(new GameplayEffect(blow), target);
        Assert.Single(attacker.GameplayEffectContainer.GameplayEffects());
        Assert.Empty(target.GameplayEffectContainer.GameplayEffects());
        Assert.False(target.AbilityContainer.HasAbility("flee"));
    }

    [Fact]
    public void The_game_adds_its_cues_while_an_effect_is_built()
    {
        using var host = new HeadlessHost();
        DelegateCue graph = DelegateCue.Make(_ => { }), visual = DelegateCue.Make(_ => { });
        var lasting = DataObject.Create<RecordingCue>();
        GameplayEffect.InstantGraphweaveCallBack = name => name == "graph" ? graph : null;
        GameplayEffect.InstanceCueInstantCallBack = _ => visual;
        GameplayEffect.InstanceCueDurationalCallBack = _ => lasting;
        GameplayEffectAsset asset = EffectAsset("hit", EffectsDurationPolicy.Instant);
        asset.GraphweaveAssetName = "graph";
        Assert.Equal([graph], new GameplayEffect(asset).CueOnExecute);
        asset.vFXConfig.VfxTemplate = new SceneObject("fx");
        Assert.Equal([graph, visual], new GameplayEffect(asset).CueOnExecute);
        asset.DurationPolicy = EffectsDurationPolicy.Infinite;
        Assert.Equal([lasting], new GameplayEffect(asset).CueDurational);
    }

    [Fact]
    public void A_buff_counts_even_if_its_icon_can_t_be_shown()
    {
        using var host = new HeadlessHost();
        AbilitySystemComponent entity = Entity();
        entity.GameplayEffectContainer.ResisterOnGameplayEffectAdd(_ => throw new InvalidOperationException("no icon"));
        Record.Exception(() => entity.ApplyGameplayEffectToSelf(Buff("ATK", GEOperation.Add, 5)));
        Assert.Equal(15, entity.Current("ATK"));
    }

    [Fact]
    public void A_buff_ends_even_if_its_icon_is_gone()
    {
        using var host = new HeadlessHost();
        AbilitySystemComponent entity = Entity();
        entity.GameplayEffectContainer.ResisterOnGamePlayEffectRemove(_ => throw new InvalidOperationException("the icon is gone"));
        entity.ApplyGameplayEffectToSelf(Timed("buff", 1, Change("ATK", GEOperation.Add, 5)));
        host.Step(0.5f, 4);
        Assert.Equal(10, entity.Current("ATK"));
    }

    [Fact]
    public void A_stacking_effect_works_again_after_an_end_listener_has_thrown()
    {
        using var host = new HeadlessHost();
        AbilitySystemComponent entity = Entity();
        GameplayEffectAsset rage = EffectAsset("rage", EffectsDurationPolicy.Duration, Change("ATK", GEOperation.Add, 5));
        rage.Duration = 1;
        rage.Stacking = new() { stackingType = StackingType.AggregateByTarget, stackingCodeName = "rage", limitCount = 3 };
        rage.GrantedAbilities = [new() { AbilityAsset = AbilityAsset("roar"), DeactivationPolicy = GrantedAbilityDeactivationPolicy.SyncWithEffect }];
        entity.ApplyGameplayEffectToSelf(new GameplayEffect(rage));
        bool fails = true;
        entity.AbilityContainer.AbilitySpecs()["roar"].RegisterEndAbility(() =>
        {
            if (fails)
                throw new InvalidOperationException("roar");
        });
        entity.TryActivateAbility("roar");
        host.Step(0.5f, 4);
        fails = false;

        entity.ApplyGameplayEffectToSelf(new GameplayEffect(rage));
        Assert.Equal(15, entity.Current("ATK"));
        host.Step(0.5f, 4);
        Assert.Equal(10, entity.Current("ATK"));
    }

    [Fact]
    public void An_effect_that_renews_itself_when_it_is_deactivated_keeps_its_tags()
    {
        using var host = new HeadlessHost();
        AbilitySystemComponent entity = Entity("entity", Tag("Angry"));
        GameplayEffectSpec rage = entity.ApplyGameplayEffectToSelf(new GameplayEffect(new InfiniteGameplayEffectData("rage", 0)
        {
            OngoingRequiredTags = [Tag("Angry")],
            GrantedTags = [Tag("State.Rage")],
            CueOnDeactivate = [DelegateCue.Make(_ => entity.AddFixedTag(Tag("Angry")))],
        }))!;
        entity.RemoveFixedTag(Tag("Angry"));
        Assert.Equal(rage.IsActive, entity.HasTag(Tag("State.Rage")));
    }

    [Theory]
    [InlineData("removed")]
    [InlineData("cleared")]
    public void Removal_cues_still_find_their_effect_but_another_application_doesn_t_stack_onto_it(string how)
    {
        using var host = new HeadlessHost();
        AbilitySystemComponent entity = Entity();
        GameplayEffectAsset asset = EffectAsset("shield", EffectsDurationPolicy.Infinite, Change("ATK", GEOperation.Add, 5));
        asset.Stacking = new() { stackingType = StackingType.AggregateByTarget, stackingCodeName = "shield", limitCount = 3 };
        int found = 0, cues = 0;
        GameplayEffect? shield = null;
        asset.CueOnDeactivate = asset.CueOnRemove = [DelegateCue.Make(cue =>
        {
            found += entity.GameplayEffectContainer.GameplayEffects().Contains(cue.sourceGameplayEffectSpec!) ? 1 : 0;
            if (++cues == 2)
                entity.ApplyGameplayEffectToSelf(shield);
        })];
        shield = new GameplayEffect(asset);
        GameplayEffectSpec first = entity.ApplyGameplayEffectToSelf(shield)!;
        if (how == "removed")
            entity.RemoveGameplayEffect(first);
        else
            entity.ClearGameplayEffect();
        // Clearing rejects what the cue applies.
        Assert.Equal(how == "removed" ? (2, 1, 15f) : (2, 0, 10f), (found, entity.GameplayEffectContainer.GameplayEffects().Count, entity.Current("ATK")));
    }

    [Fact]
    public void An_effect_that_is_applied_to_a_second_target_still_ends_on_the_first()
    {
        using var host = new HeadlessHost();
        AbilitySystemComponent caster = Entity("caster"), first = Entity("first"), second = Entity("second");
        GameplayEffectSpec slow = Timed("slow", 1, Change("ATK", GEOperation.Minus, 5)).CreateSpec();
        caster.ApplyGameplayEffectTo(slow, first);
        Record.Exception(() => caster.ApplyGameplayEffectTo(slow, second));
        host.Step(0.5f, 4);
        Assert.Equal((10f, 10f), (first.Current("ATK"), second.Current("ATK")));
    }

    internal static GameplayEffect Stacking(int limit, StackingType type = StackingType.AggregateByTarget, Action<GameplayEffectStackingConfig>? more = null)
    {
        GameplayEffectAsset asset = EffectAsset("poison", EffectsDurationPolicy.Duration);
        asset.Duration = 10;
        asset.Stacking.stackingType = type;
        asset.Stacking.stackingCodeName = "Poison";
        asset.Stacking.limitCount = limit;
        more?.Invoke(asset.Stacking);
        return new GameplayEffect(asset);
    }
}
