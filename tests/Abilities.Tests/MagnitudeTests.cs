using static Abilities.Tests.Fixture;

namespace Abilities.Tests;

public sealed class MagnitudeTests
{
    [Fact]
    public void Magnitudes_come_from_the_effect_that_they_belong_to()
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
        Assert.Equal(41, Of<AttributeBasedModCalculation>(plain, m => (m.attributeName, m.k, m.b) = ("AS_Fight.ATK", 2, 1)));
        Assert.Equal(30, Of<AttributeBasedModCalculation>(plain, m => (m.attributeName, m.captureType) = ("AS_Fight.ATK", AttributeBasedModCalculation.GEAttributeCaptureType.Track)));
        Assert.Equal(7, Of<AttributeBasedModCalculation>(plain, m => (m.attributeName, m.captureType, m.k, m.b) = ("AS_Fight.Luck", AttributeBasedModCalculation.GEAttributeCaptureType.Track, 3, 4)));
        Assert.Equal(60, Of<AttrBasedWithStackModCalculation>(stacked, m => (m.attributeName, m.sK, m.sB, m.stackMagnitudeOperation) = ("AS_Fight.ATK", 0.5f, 1, AttrBasedWithStackModCalculation.StackMagnitudeOperation.Multiply)));
        Assert.Equal(0, Of<SetByCallerFromNameModCalculation>(plain, m => m.valueName = "power"));
        plain.RegisterValue("power", 7);
        plain.RegisterValue(Tag("Power"), 8);
        Assert.Equal(7, Of<SetByCallerFromNameModCalculation>(plain, m => m.valueName = "power"));
        Assert.Equal(8, Of<SetByCallerFromTagModCalculation>(plain, m => m._tag = Tag("Power")));
        Assert.True(plain.UnregisterValue("power"));
        Assert.Null(plain.GetMapValue("power"));
    }

    [Fact]
    public void Tools_allow_only_overriding_what_does_not_stack()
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
