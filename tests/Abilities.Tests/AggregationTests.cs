using static Abilities.Tests.Fixture;

namespace Abilities.Tests;

public sealed class AggregationTests
{
    [Theory]
    [InlineData("ATK", "Add 10, Multiply 2", 40)]
    [InlineData("ATK", "Multiply 2, Add 10", 30)]
    [InlineData("ATK", "Add 5, Override 3, Minus 1", 2)]
    [InlineData("HP", "Divide 0", 1000)]
    [InlineData("Slow", "Override 7, Override 3", 3)]
    [InlineData("Haste", "Override 7, Override 3", 7)]
    [InlineData("Slow", "", 100)]
    public void Modifiers_apply_in_order_and_leave_no_trace(string attribute, string modifiers, float expected)
    {
        using var host = new HeadlessHost();
        AbilitySystemComponent entity = Entity();
        float before = entity.Current(attribute);
        foreach (string modifier in modifiers.Split(", ", StringSplitOptions.RemoveEmptyEntries))
        {
            string[] parts = modifier.Split(' ');
            entity.ApplyGameplayEffectToSelf(Buff(attribute, Enum.Parse<GEOperation>(parts[0]), float.Parse(parts[1])));
        }

        Assert.Equal(expected, entity.Current(attribute));
        entity.ClearGameplayEffect();
        Assert.Equal(before, entity.Current(attribute));
    }

    [Theory]
    [InlineData("Rage", GEOperation.Multiply, "Unsupported operation.")]
    [InlineData("Slow", GEOperation.Add, "MinValueOnly mode only support override operation.")]
    [InlineData("Haste", GEOperation.Add, "MaxValueOnly mode only support override operation.")]
    public void An_unsupported_operation_throws_to_the_caller(string attribute, GEOperation operation, string message)
    {
        using var host = new HeadlessHost();
        AbilitySystemComponent entity = Entity();
        Assert.Equal(message, Assert.Throws<InvalidOperationException>(() => entity.ApplyGameplayEffectToSelf(Buff(attribute, operation, 1))).Message);
    }

    [Fact]
    public void A_tracking_modifier_follows_the_source_until_the_target_is_disabled()
    {
        using var host = new HeadlessHost();
        AbilitySystemComponent attacker = Entity("attacker"), target = Entity("target");
        var half = DataObject.Create<AttributeBasedModCalculation>();
        half.captureType = AttributeBasedModCalculation.GEAttributeCaptureType.Track;
        half.attributeCalcType = AttributeBasedModCalculation.GEAttributeCalcType.Current;
        half.attributeName = "AS_Fight.ATK";
        half.OnAttributeNameChanged();
        half.k = 0.5f;
        attacker.ApplyGameplayEffectTo(new GameplayEffect(new InfiniteGameplayEffectData("curse", 0)
        {
            Modifiers = [Change("MP", GEOperation.Minus, 0, half)],
        }), target);
        Assert.Equal(45, target.Current("MP"));
        attacker.SetBase("ATK", 20);
        Assert.Equal(40, target.Current("MP"));

        target.SceneObject.Active = false;
        attacker.SetBase("ATK", 30);
        Assert.Equal(40, target.Current("MP"));
    }

    [Fact]
    public void Health_that_is_bounded_by_the_maximum_gains_and_loses_the_whole_buff()
    {
        using var host = new HeadlessHost();
        AbilitySystemComponent hero = Entity();
        hero.AttributeSetContainer.AddAttributeSet<Life>();
        GameplayEffectSpec vigour = hero.ApplyGameplayEffectToSelf(new GameplayEffect(new InfiniteGameplayEffectData("vigour", 0)
        {
            Modifiers = [new("Life.Most", 50, GEOperation.Add, null), new("Life.Health", 50, GEOperation.Add, null)],
        }))!;
        Assert.Equal((150, 150), (hero.GetAttributeCurrentValue("Life.Most"), hero.GetAttributeCurrentValue("Life.Health")));
        hero.AttrSet<Life>()!.ChangeAttributeBase("Health", 120);
        hero.RemoveGameplayEffect(vigour);
        Assert.Equal((100, 100), (hero.GetAttributeCurrentValue("Life.Most"), hero.GetAttributeCurrentValue("Life.Health")));
    }

    [Fact]
    public void A_pooled_entity_recomputes_its_attributes_when_enabled_again()
    {
        using var host = new HeadlessHost();
        AbilitySystemComponent entity = Entity();
        entity.ApplyGameplayEffectToSelf(Buff("ATK", GEOperation.Add, 7));
        entity.SceneObject.Active = false;
        entity.SceneObject.Active = true;
        Assert.Equal(10, entity.Current("ATK"));
        entity.ApplyGameplayEffectToSelf(Hit(100));
        entity.SceneObject.Active = false;
        host.Step();
        entity.SetBase("HP", 80);
        entity.ApplyGameplayEffectToSelf(Buff("ATK", GEOperation.Add, 5));
        entity.SceneObject.Active = true;
        Assert.Equal((80f, 15f), (entity.Current("HP"), entity.Current("ATK")));
        entity.SetBase("ATK", 20);
        Assert.Equal(25, entity.Current("ATK"));
    }

    [Fact]
    public void Attributes_added_after_an_effect_ignore_it_until_the_effects_change()
    {
        using var host = new HeadlessHost();
        var entity = new SceneObject("entity").Add<AbilitySystemComponent>();
        entity.ApplyGameplayEffectToSelf(Buff("ATK", GEOperation.Add, 7));
        entity.AttributeSetContainer.AddAttributeSet<AS_Fight>();
        Assert.Equal(10, entity.Current("ATK"));
        entity.ApplyGameplayEffectToSelf(Buff("MP", GEOperation.Add, 1));
        Assert.Equal(17, entity.Current("ATK"));
    }

    [Fact]
    public void In_a_replay_effects_do_not_change_attributes()
    {
        using var host = new HeadlessHost();
        AbilitySystemComponent entity = Entity();
        entity.IsReplay = true;
        GameplayEffectSpec buff = entity.ApplyGameplayEffectToSelf(Buff("ATK", GEOperation.Add, 5))!;
        entity.ApplyGameplayEffectToSelf(Hit(10));
        entity.SetBase("MP", 1);
        Assert.True(buff.IsActive);
        Assert.Equal((10f, 100f, 50f), (entity.Current("ATK"), entity.Current("HP"), entity.Current("MP")));
    }

    private sealed class Life : CustomAttrSet
    {
        public Life()
        {
            AttributeBase most = new("Life", "Most", 100), health = new("Life", "Health", 100, maxValue: 100);
            most.RegisterPostCurrentValueChange((_, _, current) => health.SetMaxValue(current));
            AddAttribute(most);
            AddAttribute(health);
        }
    }
}
