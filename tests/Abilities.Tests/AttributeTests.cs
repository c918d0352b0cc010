using static Abilities.Tests.Fixture;

namespace Abilities.Tests;

public sealed class AttributeTests
{
    [Fact]
    public void A_current_value_is_clamped_and_raises_change_events()
    {
        var attribute = new AttributeBase("Fight", "HP", 5, minValue: 0, maxValue: 10);
        var received = new List<(float, float)>();
        attribute.RegisterPostCurrentValueChange((_, old, now) => received.Add((old, now)));
        attribute.SetCurrentValue(-3);
        attribute.SetCurrentValue(-9);
        attribute.SetMinValue(2);
        Assert.Equal([(5, 0)], received);
        Assert.Equal(("Fight.HP", 0f), (attribute.Name, attribute.CurrentValue));
    }

    [Fact]
    public void A_base_value_has_no_bounds_and_may_be_rewritten_first()
    {
        var attribute = new AttributeBase("Fight", "HP", 5, minValue: 0, maxValue: 6);
        int changes = 0;
        attribute.RegisterPostBaseValueChange((_, _, _) => changes++);
        attribute.SetBaseValue(5.000001f);
        Assert.Equal(0, changes);
        attribute.RegisterPreBaseValueChange((_, value) => value + 1);
        Func<AttributeBase, float, float> doubled = (_, value) => value * 2;
        attribute.RegisterPreBaseValueChange(doubled);
        attribute.SetBaseValue(3);
        Assert.Equal((8f, 1), (attribute.BaseValue, changes));
        attribute.UnregisterPreBaseValueChange(doubled);
        attribute.SetBaseValue(3);
        Assert.Equal(4, attribute.BaseValue);
    }

    [Fact]
    public void A_processor_combines_its_inputs()
    {
        AttributeBase[] inputs = [new("F", "a", 100), new("F", "b", 0), new("F", "c", 0.2f), new("F", "d", 1.5f), new("F", "e", 0.1f)];
        using var processor = new AttributeValueProcessor(inputs[0], inputs[1], inputs[2], inputs[3], inputs[4], 0, 150);
        Assert.Equal(162, processor.Value, 0.001f);
        var received = new List<float>();
        processor.RegisterPostValueChange((_, _, now) => received.Add(now));
        inputs[1].SetCurrentValue(1);
        inputs[0].SetCurrentValue(-1);
        Assert.Equal([150, 0], received);
        processor.Dispose();
        inputs[0].SetCurrentValue(50);
        Assert.Equal(0, processor.Value);
    }

    [Fact]
    public void Sets_are_found_by_their_name()
    {
        using var host = new HeadlessHost();
        AbilitySystemComponent entity = Entity();
        entity.AttributeSetContainer.AddAttributeSet<AS_Fight>();
        Assert.Equal(100, entity.GetAttributeCurrentValue("AS_Fight.HP"));
        Assert.Null(entity.GetAttributeCurrentValue("AS_Fight"));
        Assert.Null(entity.GetAttributeCurrentValue("AS_Fight.Luck"));
        Assert.Null(entity.GetAttributeBaseValue("AS_Gone", "HP"));
        Assert.Equal(50, entity.DataSnapshot()["AS_Fight.MP"]);
        entity.AttributeSetContainer.RemoveAttributeSet<AS_Fight>();
        Assert.Null(entity.AttrSet<AS_Fight>());
        Assert.Empty(entity.DataSnapshot());

        GasCache.CacheAttributeSetName(new() { [typeof(AS_Fight)] = "Fight" });
        entity.AttributeSetContainer.AddAttributeSet<AS_Fight>();
        Assert.Equal(100, entity.GetAttributeCurrentValue("Fight", "HP"));
    }

    [Fact]
    public void A_custom_set_works_like_a_generated_one()
    {
        using var host = new HeadlessHost();
        AbilitySystemComponent entity = Entity();
        entity.AttributeSetContainer.AddAttributeSet<Pet>();
        entity.ApplyGameplayEffectToSelf(new GameplayEffect(new InfiniteGameplayEffectData("buff", 0)
        {
            Modifiers = [new("Pet.Bite", 2, GEOperation.Multiply, null)],
        }));
        Assert.Equal(6, entity.GetAttributeCurrentValue("Pet.Bite"));
        entity.AttrSet<Pet>()!.AddAttribute(new AttributeBase("Pet", "Run", 4));
        Assert.Equal(4, entity.DataSnapshot()["Pet.Run"]);
    }

    [Fact]
    public void Each_effect_keeps_the_values_of_its_application()
    {
        using var host = new HeadlessHost();
        AbilitySystemComponent entity = Entity();
        entity.AttributeSetContainer.AddAttributeSet<Herd>();
        var random = new Random(1);
        var applied = new List<(GameplayEffectSpec Spec, Dictionary<string, float> Values)>();
        for (int i = 0; i < 200; i++)
        {
            for (int changes = random.Next(3) * random.Next(5); changes > 0; changes--)
                entity.AttrSet<Herd>()!.ChangeAttributeBase("Sheep" + random.Next(Herd.Size), random.Next(3));
            GameplayEffectSpec spec = new GameplayEffect(new InfiniteGameplayEffectData("buff", 0)).CreateSpec(entity, entity, 1);
            applied.Add((spec, spec.SnapshotTargetAttributes.Keys.ToDictionary(name => name, name => entity.GetAttributeCurrentValue(name)!.Value)));
        }

        Assert.All(applied, effect => Assert.Equal(effect.Values, effect.Spec.SnapshotTargetAttributes.ToDictionary()));
        Assert.All(applied, effect => Assert.Equal(effect.Values["Herd.Sheep7"], effect.Spec.SnapshotTargetAttributes["Herd.Sheep7"]));
    }

    private sealed class Herd : CustomAttrSet
    {
        public const int Size = 12;

        public Herd()
        {
            for (int i = 0; i < Size; i++)
                AddAttribute(new AttributeBase("Herd", "Sheep" + i));
        }
    }

    private sealed class Pet : CustomAttrSet
    {
        public Pet() => AddAttribute(new AttributeBase("Pet", "Bite", 3));
    }
}
