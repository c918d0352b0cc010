using static Abilities.Tests.Fixture;

namespace Abilities.Tests;

public sealed class HostTests
{
    [Fact]
    public void The_clock_counts_30_frames_per_second_and_excludes_pauses()
    {
        using var host = new HeadlessHost { UtcNow = new DateTime(2030, 1, 1, 0, 0, 0, DateTimeKind.Utc) };
        GameplayAbilitySystem gas = GameplayAbilitySystem.GAS;
        DateTime start = host.UtcNow;
        int CountAt(int milliseconds)
        {
            host.UtcNow = start.AddMilliseconds(milliseconds);
            GASTimer.UpdateCurrentFrameCount();
            return GASTimer.CurrentFrameCount;
        }

        Assert.Equal((0, 1, 30), (CountAt(33), CountAt(34), CountAt(1000)));
        Assert.Equal(1999, GASTimer.Timestamp() + 999 - GASTimer.StartTimestamp);
        GASTimer.Pause();
        Assert.NotEqual(30, CountAt(6000));
        GASTimer.Unpause();
        Assert.Equal((30, 60), (CountAt(6000), CountAt(7000)));
        Assert.False(gas.IsPaused);
    }

    [Fact]
    public void Each_entity_is_ticked_once_per_frame_even_if_another_throws()
    {
        using var host = new HeadlessHost();
        GameplayAbilitySystem gas = GameplayAbilitySystem.GAS;
        AbilitySystemComponent first = Entity("first"), second = Entity("second");
        gas.Register(first);
        Assert.Equal([first, second], gas.AbilitySystemComponents);
        PlainAbilitySpec a = first.Grant(AbilityAsset("a")), b = second.Grant(AbilityAsset("b"));
        PlainAbilitySpec? late = null;
        a.TryActivateAbility();
        b.TryActivateAbility();
        a.Ticked = () =>
        {
            gas.Unregister(second);
            late = Entity("late").Grant(AbilityAsset("late"));
            late.TryActivateAbility();
            throw new InvalidOperationException("a fails");
        };
        host.Step();
        a.Ticked = null;
        Assert.Equal(("activate tick", "activate tick", "activate"), (a.TakeCalls(), b.TakeCalls(), late!.TakeCalls()));
        Assert.Single(host.Entries);
        host.Step();
        Assert.Equal(("tick", "", "tick"), (a.TakeCalls(), b.TakeCalls(), late.TakeCalls()));

        gas.Pause();
        host.Step();
        Assert.Equal((true, ""), (gas.IsPaused, a.TakeCalls()));
        gas.Unpause();
        Assert.False(gas.Unregister(second));
    }

    [Fact]
    public void Disabling_an_entity_removes_its_effects_and_cancels_its_abilities()
    {
        using var host = new HeadlessHost();
        AbilitySystemComponent entity = Entity("entity", Tag("Fixed"));
        PlainAbilitySpec run = entity.Grant(AbilityAsset("run"));
        run.TryActivateAbility();
        entity.ApplyGameplayEffectToSelf(Buff("ATK", GEOperation.Add, 1));
        entity.SetBase("MP", 3);
        entity.Enabled = false;
        Assert.Equal("activate cancel", run.TakeCalls());
        Assert.Empty(GameplayAbilitySystem.GAS.AbilitySystemComponents);
        entity.Enabled = true;
        entity.Init(null, [typeof(AS_Fight)], null, 2);
        Assert.Empty(entity.GameplayEffectContainer.GameplayEffects());
        Assert.Equal((10f, 3f, true, true),
            (entity.Current("ATK"), entity.Current("MP"), entity.HasTag(Tag("Fixed")), entity.AbilityContainer.HasAbility("run")));
    }

    [Fact]
    public void Resuming_a_clock_that_was_not_paused_changes_nothing()
    {
        using var host = new HeadlessHost();
        _ = GameplayAbilitySystem.GAS;
        long now = GASTimer.Timestamp();
        GASTimer.Unpause();
        Assert.Equal(now, GASTimer.Timestamp());

        GASTimer.Pause();
        host.UtcNow = host.UtcNow.AddSeconds(10);
        GASTimer.Unpause();
        host.UtcNow = host.UtcNow.AddSeconds(10);
        now = GASTimer.Timestamp();
        GASTimer.Unpause();
        Assert.Equal(now, GASTimer.Timestamp());
    }
}
