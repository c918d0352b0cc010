using static Abilities.Tests.Fixture;

namespace Abilities.Tests;

/// <summary>Content that feeds back on itself.</summary>
public sealed class FeedbackTests
{
    private const int Endless = 1000;

    [Fact]
    public void An_attribute_that_follows_itself_is_reported_and_the_game_goes_on()
    {
        using var host = new HeadlessHost();
        AbilitySystemComponent entity = Entity();
        var itself = DataObject.Create<WatchedCalculation>();
        itself.captureType = AttributeBasedModCalculation.GEAttributeCaptureType.Track;
        itself.attributeFromType = AttributeBasedModCalculation.AttributeFrom.Target;
        itself.attributeCalcType = AttributeBasedModCalculation.GEAttributeCalcType.Current;
        itself.attributeName = "AS_Fight.ATK";
        itself.OnAttributeNameChanged();
        var frenzy = new GameplayEffect(new InfiniteGameplayEffectData("frenzy", 0) { Modifiers = [Change("ATK", GEOperation.Add, 0, itself)] });
        Assert.Contains("frenzy", ErrorsOf(host, () => entity.ApplyGameplayEffectToSelf(frenzy)));
        entity.ClearGameplayEffect();
        Assert.Equal(10, entity.Current("ATK"));
    }

    [Theory]
    [InlineData(0.5f, 20)]
    [InlineData(0.9f, 100)]
    [InlineData(1, null)]
    public void Two_allies_who_add_each_others_attack_settle_or_are_reported(float share, int? attack)
    {
        using var host = new HeadlessHost();
        AbilitySystemComponent[] allies = [Entity("a"), Entity("b")];
        var shared = DataObject.Create<AttributeBasedModCalculation>();
        (shared.captureType, shared.attributeCalcType) =
            (AttributeBasedModCalculation.GEAttributeCaptureType.Track, AttributeBasedModCalculation.GEAttributeCalcType.Current);
        (shared.attributeName, shared.k) = ("AS_Fight.ATK", share);
        shared.OnAttributeNameChanged();
        var pact = new GameplayEffect(new InfiniteGameplayEffectData("pact", 0) { Modifiers = [Change("ATK", GEOperation.Add, 0, shared)] });
        float shown = 0;
        allies[0].AttrSet<AS_Fight>()!["ATK"]!.RegisterPostCurrentValueChange((_, _, current) => shown = current);
        allies[0].ApplyGameplayEffectTo(pact, allies[1]);
        allies[1].ApplyGameplayEffectTo(pact, allies[0]);
        Assert.Equal(allies[0].Current("ATK"), shown, 0.001f);
        Assert.Equal(attack == null, host.Entries.Any(entry => entry.Text.Contains("pact")));
        Assert.All(allies, ally => Assert.InRange(ally.Current("ATK"), (attack ?? 10) * 0.999f, (attack ?? 20) * 1.001f));
    }

    [Theory]
    [InlineData(0.1f, true)]
    [InlineData(0.3f, false)]
    public void A_whole_team_that_adds_to_each_others_attack_settles_or_is_reported(float share, bool settles)
    {
        using var host = new HeadlessHost();
        AbilitySystemComponent[] team = [.. Enumerable.Range(0, 6).Select(_ => Entity())];
        var shared = DataObject.Create<WatchedCalculation>();
        (shared.Limit, shared.captureType, shared.attributeCalcType) =
            (1_500_000, AttributeBasedModCalculation.GEAttributeCaptureType.Track, AttributeBasedModCalculation.GEAttributeCalcType.Current);
        (shared.attributeName, shared.k) = ("AS_Fight.ATK", share);
        shared.OnAttributeNameChanged();
        var aura = new GameplayEffect(new InfiniteGameplayEffectData("aura", 0) { Modifiers = [Change("ATK", GEOperation.Add, 0, shared)] });
        foreach (AbilitySystemComponent source in team)
        {
            foreach (AbilitySystemComponent target in team.Where(target => target != source))
                source.ApplyGameplayEffectTo(aura, target);
        }

        Assert.Equal(!settles, host.Entries.Any(entry => entry.Text.Contains("aura")));
        Assert.All(team, member => Assert.True(!settles || MathF.Abs(member.Current("ATK") - 20) < 0.01f));
    }

    [Theory]
    [InlineData("overflow effect")]
    [InlineData("period effect")]
    public void An_effect_that_names_itself_is_reported_and_the_game_goes_on(string role)
    {
        using var host = new HeadlessHost();
        AbilitySystemComponent entity = Entity();
        var burn = DataObject.Create<WatchedEffect>();
        (burn.Name, burn.DurationPolicy, burn.Duration) = ("burn", EffectsDurationPolicy.Duration, 1);
        burn.Stacking = new() { stackingType = StackingType.AggregateByTarget, stackingCodeName = "burn", limitCount = 1 };
        if (role == "overflow effect")
            burn.Stacking.overflowEffects = [burn];
        else
            (burn.Period, burn.PeriodExecution) = (0.5f, burn);
        Assert.Contains("burn", ErrorsOf(host, () =>
        {
            for (int i = 0; i < 2; i++)
                entity.ApplyGameplayEffectToSelf(GameplayEffectCache.GetOrCreate(burn));
            host.Step(0.4f, 4);
        }));
        Assert.Empty(entity.GameplayEffectContainer.GameplayEffects());
    }

    [Theory]
    [InlineData("overflow")]
    [InlineData("threshold")]
    public void An_effect_that_causes_itself_is_reported_and_the_game_goes_on(string cause)
    {
        using var host = new HeadlessHost();
        AbilitySystemComponent entity = new SceneObject("entity").Add<WatchedEntity>();
        entity.Init(null, [typeof(AS_Fight)], null, 1);
        GameplayEffectAsset poison = EffectAsset("poison", EffectsDurationPolicy.Instant, Change("HP", GEOperation.Minus, 1));
        GameplayEffect applied;
        if (cause == "overflow")
        {
            poison.DurationPolicy = EffectsDurationPolicy.Infinite;
            poison.Stacking = new() { stackingType = StackingType.AggregateByTarget, stackingCodeName = "Poison", limitCount = 1 };
            applied = EffectApplicationTests.Stacking(1, more: stacking => stacking.overflowEffects = [poison]);
            entity.ApplyGameplayEffectToSelf(applied);
        }
        else
        {
            (poison.TriggerCompareType, poison.TriggerAttributeName) = (AttributeTriggerCompareType.Value, "AS_Fight.HP");
            (poison.than, poison.thanValue, poison.OwnerThanExecution) = (GETAttributeTriggerthan.LessThan, 100, [poison]);
            applied = new GameplayEffect(poison);
        }

        Assert.Contains("poison", ErrorsOf(host, () => entity.ApplyGameplayEffectToSelf(applied)));
    }

    /// <summary>The message of what the action throws, and the log after it.</summary>
    private static string ErrorsOf(HeadlessHost host, Action action) =>
        string.Join('\n', [Record.Exception(action)?.Message, .. host.Entries.Select(entry => entry.Text)]);

    private static void Count(ref int calls, int limit = Endless)
    {
        if (++calls > limit)
            throw new InvalidOperationException("This would go on until the stack overflows.");
    }

    internal sealed class WatchedCalculation : AttributeBasedModCalculation
    {
        [NotStored] public int Limit = Endless;

        private int calls;

        public override float CalculateMagnitude(GameplayEffectSpec spec, float modifierMagnitude, GameplayEffectModifier modifier)
        {
            Count(ref calls, Limit);
            return base.CalculateMagnitude(spec, modifierMagnitude, modifier);
        }
    }

    internal sealed class WatchedEffect : GameplayEffectAsset, IGameplayEffectData
    {
        private int calls;

        string IGameplayEffectData.GetDisplayName()
        {
            Count(ref calls);
            return Name;
        }
    }

    internal sealed class WatchedEntity : AbilitySystemComponent, IAbilitySystemComponent
    {
        private int calls;

        bool IAbilitySystemComponent.HasAllTags(GameplayTagSet tags)
        {
            Count(ref calls);
            return HasAllTags(tags);
        }
    }
}
