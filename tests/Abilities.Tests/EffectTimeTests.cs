using static Abilities.Tests.EffectApplicationTests;
using static Abilities.Tests.Fixture;

namespace Abilities.Tests;

public sealed class EffectTimeTests
{
    [Fact]
    public void Every_period_of_a_duration_fires_once_at_any_rate_and_speed()
    {
        foreach (int framesPerSecond in (int[])[4, 10, 30, 50, 60, 144, 240])
        {
            foreach (float speed in (float[])[0.25f, 0.5f, 0.8f, 1, 1.3f, 4])
            {
                using var host = new HeadlessHost();
                AbilitySystemComponent early = Entity("early"), late = Entity("late");
                GameplayAbilitySystem.GAS.Speed = speed;
                var poison = new GameplayEffect(new DurationalGameplayEffectData("poison", 1, 5)
                {
                    PeriodExecution = new InstantGameplayEffectData("bite") { Modifiers = [Change("HP", GEOperation.Minus, 1)] },
                });
                // Apply once before the next frame's tick and once after the previous frame's tick.
                MainThread.Post(() => early.ApplyGameplayEffectToSelf(poison));
                late.ApplyGameplayEffectToSelf(poison);
                host.Step(1f / framesPerSecond, (int)(5 / speed * framesPerSecond) + 3);
                Assert.Equal((framesPerSecond, speed, 95f, 95f), (framesPerSecond, speed, early.Current("HP"), late.Current("HP")));
                Assert.Empty(early.GameplayEffectContainer.GameplayEffects());
            }
        }
    }

    [Fact]
    public void A_long_frame_fires_several_periods_and_keeps_the_rest()
    {
        using var host = new HeadlessHost();
        AbilitySystemComponent entity = Entity();
        GameplayEffectSpec spec = entity.ApplyGameplayEffectToSelf(new GameplayEffect(new InfiniteGameplayEffectData("fire", 1)
        {
            PeriodExecution = new InstantGameplayEffectData("burn") { Modifiers = [Change("HP", GEOperation.Minus, 1)] },
        }))!;
        host.Step(2.5f);
        Assert.Equal((98f, 0.5), (entity.Current("HP"), spec.PeriodTicker!.PeriodRemaining));
        Assert.Equal(-1, spec.DurationRemaining);
    }

    [Fact]
    public void A_fire_that_is_renewed_in_every_frame_still_burns()
    {
        using var host = new HeadlessHost();
        AbilitySystemComponent entity = Entity();
        var fire = new GameplayEffect(new DurationalGameplayEffectData("fire", 1, 3)
        {
            PeriodExecution = new InstantGameplayEffectData("burn") { Modifiers = [Change("HP", GEOperation.Minus, 1)] },
            Stacking = Stacking(1, more: stacking => stacking.durationRefreshPolicy = DurationRefreshPolicy.RefreshOnSuccessfulApplication).Stacking,
        });
        for (int frame = 0; frame < 25; frame++)
        {
            // Two flames at a time. The first frame, a long one, has passed before them.
            MainThread.Post(() => entity.ApplyGameplayEffectToSelf(fire));
            MainThread.Post(() => entity.ApplyGameplayEffectToSelf(fire));
            host.Step(frame == 0 ? 2 : 0.1f);
        }

        Assert.Equal(98, entity.Current("HP"));
    }

    [Fact]
    public void Stacks_grow_to_their_limit_and_then_overflow()
    {
        using var host = new HeadlessHost();
        AbilitySystemComponent a = Entity("a"), b = Entity("b");
        GameplayEffectAsset burst = EffectAsset("burst", EffectsDurationPolicy.Instant, Change("HP", GEOperation.Minus, 7));
        GameplayEffect poison = Stacking(2, more: stacking => stacking.overflowEffects = [null!, burst]);
        var counts = new List<(int, int)>();
        int changes = 0;
        GameplayEffectSpec spec = a.ApplyGameplayEffectTo(poison, b)!;
        spec.onStackCountChanged += (old, now) => counts.Add((old, now));
        b.GameplayEffectContainer.RegisterOnGameplayEffectContainerIsDirty(() => changes++);
        spec.AttRecordDic["x"] = 1;
        Assert.Same(spec, b.ApplyGameplayEffectToSelf(poison));
        Assert.Same(spec, a.ApplyGameplayEffectTo(poison, b));
        Assert.Equal([(1, 2), (2, 2)], counts);
        Assert.Equal((1, 93f, 0), (changes, b.Current("HP"), spec.AttRecordDic.Count));

        GameplayEffect bySource = Stacking(2, StackingType.AggregateBySource);
        Assert.NotSame(a.ApplyGameplayEffectTo(bySource, a), b.ApplyGameplayEffectTo(bySource, a));
    }

    [Theory]
    [InlineData(DurationRefreshPolicy.NeverRefresh, true, true, 7)]
    [InlineData(DurationRefreshPolicy.RefreshOnSuccessfulApplication, false, true, 10)]
    [InlineData(DurationRefreshPolicy.RefreshOnSuccessfulApplication, true, false, 7)]
    [InlineData(DurationRefreshPolicy.RefreshOnSuccessfulApplication, true, true, null)]
    public void An_overflow_refreshes_or_clears_the_stack(DurationRefreshPolicy refresh, bool deny, bool clear, int? remaining)
    {
        using var host = new HeadlessHost();
        AbilitySystemComponent entity = Entity();
        GameplayEffect poison = Stacking(1, more: stacking =>
        {
            stacking.durationRefreshPolicy = refresh;
            stacking.denyOverflowApplication = deny;
            stacking.clearStackOnOverflow = clear;
        });
        entity.ApplyGameplayEffectToSelf(poison);
        host.Step(3);
        entity.ApplyGameplayEffectToSelf(poison);
        Assert.Equal(remaining, (int?)entity.GameplayEffectContainer.GameplayEffects().SingleOrDefault()?.DurationRemaining);
    }

    [Theory]
    [InlineData(EStackDurationHandlingPolicy.UseDefault, 5, 3)]
    [InlineData(EStackDurationHandlingPolicy.UseNewRemainingTime, 5, 5)]
    [InlineData(EStackDurationHandlingPolicy.UseMaxRemainingTime, 2, 3)]
    [InlineData(EStackDurationHandlingPolicy.UseMinRemainingTime, 2, 2)]
    public void One_more_application_sets_the_remaining_time(EStackDurationHandlingPolicy policy, float newDuration, float remaining)
    {
        using var host = new HeadlessHost();
        AbilitySystemComponent entity = Entity();
        GameplayEffectSpec spec = entity.ApplyGameplayEffectToSelf(Stacking(3, more: stacking => stacking.stackDurationHandlingPolicy = policy))!;
        host.Step(7);
        GameplayEffectAsset other = EffectAsset("poison", EffectsDurationPolicy.Duration);
        other.Duration = newDuration;
        other.Stacking.stackingType = StackingType.AggregateByTarget;
        other.Stacking.stackingCodeName = "Poison";
        entity.ApplyGameplayEffectToSelf(new GameplayEffect(other));
        Assert.Equal((remaining, 7), (spec.DurationRemaining, spec.ActivationDurationTime));
    }

    [Theory]
    [InlineData(ExpirationPolicy.ClearEntireStack, null)]
    [InlineData(ExpirationPolicy.RefreshDuration, 2)]
    [InlineData(ExpirationPolicy.RemoveSingleStackAndRefreshDuration, 1)]
    public void A_stack_expires_by_its_policy(ExpirationPolicy policy, int? count)
    {
        using var host = new HeadlessHost();
        AbilitySystemComponent entity = Entity();
        var perStack = DataObject.Create<StackModCalculation>();
        GameplayEffect poison = Stacking(3, more: stacking => stacking.expirationPolicy = policy);
        GameplayEffectSpec spec = entity.ApplyGameplayEffectToSelf(poison)!;
        spec.SetModifiers([Change("ATK", GEOperation.Add, 0, perStack)]);
        entity.ApplyGameplayEffectToSelf(poison);
        Assert.Equal(12, entity.Current("ATK"));
        host.Step(10);
        Assert.Equal(count, entity.GameplayEffectContainer.GameplayEffects().SingleOrDefault()?.StackCount);
        Assert.Equal(10 + (count ?? 0), entity.Current("ATK"));
        Assert.Equal(count == null ? 0 : 10, spec.DurationRemaining);
    }

    [Fact]
    public void The_longest_cooldown_wins_and_an_infinite_one_beats_all()
    {
        using var host = new HeadlessHost();
        AbilitySystemComponent entity = Entity();
        var tags = new GameplayTagSet(Tag("CD.Fire"));
        void Cool(InfiniteGameplayEffectData data)
        {
            data.GrantedTags = [Tag("CD.Fire")];
            entity.ApplyGameplayEffectToSelf(new GameplayEffect(data));
        }

        Assert.Equal((0f, 0f), Answer(entity, tags));
        Cool(new DurationalGameplayEffectData("short", 0, 2));
        Cool(new DurationalGameplayEffectData("long", 0, 8));
        host.Step(1);
        Assert.Equal((7f, 8f), Answer(entity, tags));
        Assert.Equal((0f, 0f), Answer(entity, new GameplayTagSet(Tag("CD"))));
        Cool(new InfiniteGameplayEffectData("endless", 0));
        Assert.Equal((-1f, 0f), Answer(entity, tags));
    }

    [Fact]
    public void One_frame_without_a_valid_speed_does_not_make_effects_endless()
    {
        using var host = new HeadlessHost();
        AbilitySystemComponent entity = Entity();
        entity.ApplyGameplayEffectToSelf(Timed("stun", 1));
        host.Step();
        GameplayAbilitySystem.GAS.Speed = float.NaN;
        host.Step();
        GameplayAbilitySystem.GAS.Speed = 1;
        host.Step(0.5f, 4);
        Assert.Empty(entity.GameplayEffectContainer.GameplayEffects());
    }

    private static (float, float) Answer(AbilitySystemComponent entity, GameplayTagSet tags)
    {
        CooldownTimer timer = entity.CheckCooldownFromTags(tags);
        return (timer.TimeRemaining, timer.Duration);
    }
}
