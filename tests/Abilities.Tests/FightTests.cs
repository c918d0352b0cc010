using static Abilities.Tests.Fixture;

namespace Abilities.Tests;

public sealed class FightTests
{
    [Fact]
    public void Ticking_500_entities_does_not_allocate()
    {
        using var host = new HeadlessHost();
        Fight fight = new(500);
        host.Step(1f / 60, 120);
        Assert.Equal(0, Allocations.Of(GameplayAbilitySystem.GAS.Tick, times: 60, warmUp: 0));
        Assert.All(fight.Entities, entity => Assert.Equal((3, 10),
            (entity.AbilityContainer.AbilitySpecs().Values.Count(spec => spec.IsActive), entity.GameplayEffectContainer.GameplayEffects().Count)));
    }

    [Fact]
    public void A_fight_goes_as_its_players_expect()
    {
        using var host = new HeadlessHost();
        AbilitySystemComponent hero = Entity("hero"), enemy = Entity("enemy");
        // The hero's shield takes the damage first. The enemy strikes back at each hit, and dies.
        hero.AttrSet<AS_Fight>()!["HP"]!.RegisterPreBaseValueChange((health, value) =>
        {
            float absorbed = Math.Clamp(health.BaseValue - value, 0, hero.Current("Poise"));
            hero.SetBase("Poise", hero.Current("Poise") - absorbed);
            return value + absorbed;
        });
        enemy.AttrSet<AS_Fight>()!["HP"]!.RegisterPostCurrentValueChange((_, old, health) =>
        {
            if (health <= 0)
                enemy.SceneObject.Active = false;
            else if (health < old)
                enemy.ApplyGameplayEffectTo(Hit(8), hero);
        });
        var poison = new GameplayEffect(new DurationalGameplayEffectData("poison", 1, 3)
        {
            GrantedTags = [Tag("State.Poisoned")],
            PeriodExecution = new InstantGameplayEffectData("bite") { Modifiers = [Change("HP", GEOperation.Minus, 10)] },
        });

        hero.ApplyGameplayEffectTo(Hit(30), enemy);
        Assert.Equal((70, 97, 0), (enemy.Current("HP"), hero.Current("HP"), hero.Current("Poise")));
        hero.ApplyGameplayEffectTo(poison, enemy);
        host.Step(0.1f, 40);
        Assert.Equal((40, 73, false), (enemy.Current("HP"), hero.Current("HP"), enemy.HasTag(Tag("State.Poisoned"))));

        // The second effect of a deadly attack doesn't reach whoever the pool makes of the dead enemy.
        hero.ApplyGameplayEffectTo(Hit(40), enemy);
        hero.ApplyGameplayEffectTo(poison, enemy);
        host.Step();
        enemy.SetBase("HP", 100);
        enemy.SceneObject.Active = true;
        host.Step(0.1f, 40);
        Assert.Equal((100, 73), (enemy.Current("HP"), hero.Current("HP")));
    }

    [Fact]
    public void A_fight_ends_the_same_at_any_frame_rate()
    {
        List<string> results = [];
        foreach (int framesPerSecond in (int[])[30, 60, 144])
        {
            using var host = new HeadlessHost();
            AbilitySystemComponent a = Entity("a"), b = Entity("b");
            foreach (AbilitySystemComponent entity in (AbilitySystemComponent[])[a, b])
            {
                var skill = (TimelineAbilitySpec)entity.GrantAbility(new TimelineAbility(Skill()));
                skill.SetAbilityTarget(entity == a ? b : a);
                skill.RegisterEndAbility(() => MainThread.Post(() => skill.TryActivateAbility()));
                skill.TryActivateAbility();
            }

            host.Step(1f / framesPerSecond, 6 * framesPerSecond);
            results.Add(string.Join(" ", a.DataSnapshot().Values.Concat(b.DataSnapshot().Values)));
        }

        Assert.Single(results.Distinct());
        Assert.DoesNotContain("100 50 10", results[0]);
    }

    /// <summary>A skill with a hit, a burn over time, a stacking debuff, and a buff on the caster.</summary>
    private static TimelineAbilityAsset Skill()
    {
        var skill = DataObject.Create<TimelineAbilityAsset>();
        (skill.UniqueName, skill.FrameCount) = ("skill", 40);
        GameplayEffectAsset burn = EffectAsset("burn", EffectsDurationPolicy.Duration);
        burn.Duration = 1.5f;
        burn.Period = 0.25f;
        burn.PeriodExecution = EffectAsset("flame", EffectsDurationPolicy.Instant, Change("HP", GEOperation.Minus, 0.5f));
        GameplayEffectAsset weaken =
            EffectAsset("weaken", EffectsDurationPolicy.Infinite, Change("ATK", GEOperation.Minus, 0, DataObject.Create<StackModCalculation>()));
        weaken.Stacking.stackingType = StackingType.AggregateByTarget;
        weaken.Stacking.stackingCodeName = "Weaken";
        weaken.Stacking.limitCount = 9;
        var mark = new ReleaseGameplayEffectMarkEvent
        {
            startFrame = 5,
            gameplayEffectAssets = [EffectAsset("hit", EffectsDurationPolicy.Instant, Change("HP", GEOperation.Minus, 3)), burn, weaken],
        };
        mark.SaveTargetCatcher(new CatchTarget());
        skill.ReleaseGameplayEffect.Add(new() { markEvents = [mark] });
        skill.BuffGameplayEffects.Add(new()
        {
            clipEvents = [new()
            {
                startFrame = 2,
                durationFrame = 20,
                gameplayEffect = EffectAsset("haste", EffectsDurationPolicy.Infinite, Change("Haste", GEOperation.Override, 200)),
            }],
        });
        return skill;
    }
}

/// <summary>Entities with three active abilities and ten effects each, two of which deal periodic damage.</summary>
internal sealed class Fight
{
    public Fight(int count)
    {
        var effects = new List<GameplayEffect>();
        for (int i = 0; i < 10; i++)
        {
            effects.Add(new GameplayEffect(new DurationalGameplayEffectData("effect" + i, i < 2 ? 0.1f : 0, 1_000_000)
            {
                Modifiers = [Change("ATK", GEOperation.Add, 1)],
                GrantedTags = [Tag("Effect.E" + i)],
                PeriodExecution = new InstantGameplayEffectData("bite") { Modifiers = [Change("HP", GEOperation.Minus, 0.1f)] },
            }));
        }

        for (int i = 0; i < count; i++)
        {
            AbilitySystemComponent entity = Entity("fighter" + i);
            Entities.Add(entity);
            for (int ability = 0; ability < 3; ability++)
            {
                var asset = DataObject.Create<TimelineAbilityAsset>();
                (asset.UniqueName, asset.FrameCount) = ("ability" + ability, int.MaxValue);
                for (int mark = 0; mark < 10; mark++)
                    asset.InstantTasks.Add(new() { markEvents = [new() { startFrame = mark * 10, InstantTasks = [new()] }] });
                entity.GrantAbility(new TimelineAbility(asset));
                entity.TryActivateAbility("ability" + ability);
            }

            foreach (GameplayEffect effect in effects)
                entity.ApplyGameplayEffectToSelf(effect);
        }
    }

    public List<AbilitySystemComponent> Entities { get; } = [];
}
