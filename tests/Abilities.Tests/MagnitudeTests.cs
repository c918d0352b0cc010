using static Abilities.Tests.Fixture;

namespace Abilities.Tests;

public sealed class MagnitudeTests
{
    [Fact]
    public void Each_calculation_computes_its_magnitude_from_the_spec()
    {
        using var host = new HeadlessHost();
        AbilitySystemComponent source = Entity("source"), target = Entity("target");
        source.SetBase("ATK", 20);
        GameplayEffectSpec plain = Hit(1).CreateSpec(source, target, 1);
        GameplayEffectSpec stacked = EffectApplicationTests.Stacking(9).CreateSpec(source, target, 1);
        stacked.RefreshStack(4);
        source.SetBase("ATK", 30);

        Assert.Equal(30, Change("HP", GEOperation.Add, 30).CalculateMagnitude(plain, 7));
        Assert.Equal(25, Of<ScalableFloatModCalculation>(plain, m => (m.k, m.b) = (2, 5)));
        Assert.Equal(0, Of<StackModCalculation>(plain, m => m.k = 10));
        Assert.Equal(40, Of<StackModCalculation>(stacked, m => m.k = 10));
        Assert.Equal(41, Of<AttributeBasedModCalculation>(plain, m =>
        {
            m.attributeName = "AS_Fight.ATK";
            m.k = 2;
            m.b = 1;
        }));
        Assert.Equal(30, Of<AttributeBasedModCalculation>(plain,
            m => (m.attributeName, m.captureType) = ("AS_Fight.ATK", AttributeBasedModCalculation.GEAttributeCaptureType.Track)));
        Assert.Equal(7, Of<AttributeBasedModCalculation>(plain, m =>
        {
            m.attributeName = "AS_Fight.Luck";
            m.captureType = AttributeBasedModCalculation.GEAttributeCaptureType.Track;
            m.k = 3;
            m.b = 4;
        }));
        Assert.Equal(60, Of<AttrBasedWithStackModCalculation>(stacked, m =>
        {
            m.attributeName = "AS_Fight.ATK";
            m.sK = 0.5f;
            m.sB = 1;
            m.stackMagnitudeOperation = AttrBasedWithStackModCalculation.StackMagnitudeOperation.Multiply;
        }));
        Assert.Equal(0, Of<SetByCallerFromNameModCalculation>(plain, m => m.valueName = "power"));
        plain.RegisterValue("power", 7);
        plain.RegisterValue(Tag("Power"), 8);
        Assert.Equal(7, Of<SetByCallerFromNameModCalculation>(plain, m => m.valueName = "power"));
        Assert.Equal(8, Of<SetByCallerFromTagModCalculation>(plain, m => m._tag = Tag("Power")));
        Assert.True(plain.UnregisterValue("power"));
        Assert.Null(plain.GetMapValue("power"));

        GameplayEffectSpec poison = new GameplayEffect(new DurationalGameplayEffectData("poison", 1, 5)
        {
            PeriodExecution = new InstantGameplayEffectData("bite"),
        }).CreateSpec(source, target, 1);
        poison.RegisterValue("power", 7);
        poison.RegisterValue(Tag("Power"), 8);
        Assert.Equal(7, Of<SetByCallerFromNameModCalculation>(poison.PeriodExecution!, m => m.valueName = "power"));
        Assert.Equal(8, Of<SetByCallerFromTagModCalculation>(poison.PeriodExecution!, m => m._tag = Tag("Power")));
    }

    [Fact]
    public void Choosing_a_non_stacking_attribute_forces_the_override_operation()
    {
        using var host = new HeadlessHost();
        GameplayEffectModifier modifier = Change("HP", GEOperation.Add, 1);
        modifier.OnAttributeChanged();
        Assert.Equal(GEOperation.Add, modifier.Operation);
        modifier.AttributeName = "AS_Fight.Slow";
        modifier.OnAttributeChanged();
        Assert.Equal(("Slow", GEOperation.Override), (modifier.AttributeShortName, modifier.Operation));
    }

    private static float Of<T>(GameplayEffectSpec spec, Action<T> fill) where T : ModifierMagnitudeCalculation
    {
        var calculation = DataObject.Create<T>();
        fill(calculation);
        (calculation as AttributeBasedModCalculation)?.OnAttributeNameChanged();
        return Change("HP", GEOperation.Add, 10, calculation).CalculateMagnitude(spec, 10);
    }
}
