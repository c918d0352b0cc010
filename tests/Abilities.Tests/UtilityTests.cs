using GAS.General.Validation;
using static Abilities.Tests.Fixture;

namespace Abilities.Tests;

public sealed class UtilityTests
{
    [Fact]
    public void A_pool_keeps_one_more_than_its_queue_holds()
    {
        var pool = new Pool(typeof(List<int>), 2);
        object[] given = [new List<int>(), new List<int>(), new List<int>(), new List<int>()];
        Array.ForEach(given, pool.Return);
        Assert.Equal(2, pool.NumItems);
        object[] taken = [pool.Get(), pool.Get(), pool.Get(), pool.Get()];
        Assert.Equal(given.Take(3), taken.Take(3), ReferenceEqualityComparer.Instance);
        Assert.DoesNotContain(taken[3], given, ReferenceEqualityComparer.Instance);
    }

    [Fact]
    public void The_game_s_tables_are_found_by_name()
    {
        using var host = new HeadlessHost();
        Assert.Equal(["AS_Fight"], ReflectionHelper.AttributeSetNames);
        Assert.Equal(CalculateMode.MinValueOnly, ReflectionHelper.GetAttribute("AS_Fight", "Slow")!.CalculateMode);
        Assert.Null(ReflectionHelper.GetAttribute("AS_Fight.Luck"));
        Assert.Equal([Tag("State.Stun")], ReflectionHelper.GameplayTags);
        Assert.Equal(["[MIR] attr set Type 'GAS.Runtime.AS_Gone' not found. Please generate the GAttrSetLib CODE first!"],
            host.Entries.Select(entry => entry.Text));
    }

    [Fact]
    public void Derived_classes_are_found_or_registered()
    {
        using var host = new HeadlessHost();
        Assert.Contains(typeof(CatchSelf), TypeUtil.GetAllSonTypesOf(typeof(TargetCatcherBase)));
        Assert.DoesNotContain(typeof(CatchAreaBase), TypeUtil.GetAllSonTypesOf(typeof(TargetCatcherBase)));
        TypeUtil.RegisterSonTypes(typeof(TargetCatcherBase), [typeof(CatchTarget)]);
        var mark = new ReleaseGameplayEffectMarkEvent();
        Assert.Null(mark.TargetCatcher);
        Assert.Equal(["[MIR] TargetCatcherBase SonType not found: GAS.Runtime.CatchSelf"], host.Entries.Select(entry => entry.Text));
        Assert.Equal(["UtilityTests", "Object"], TypeUtil.GetInheritanceChain(typeof(UtilityTests), fullName: false));
    }

    [Theory]
    [InlineData("a", null)]
    [InlineData("_a1", null)]
    [InlineData("@class", null)]
    [InlineData("1a", "The name(\"1a\") is invalid!")]
    [InlineData("a b", "The name(\"a b\") is invalid!")]
    [InlineData("", "The name is empty!")]
    public void Variable_names_are_validated(string name, string? message) =>
        Assert.Equal((message == null, message), (Validations.IsValidVariableName(name), Validations.ValidateVariableName(name).Message));

    [Fact]
    public void A_catcher_is_stored_with_its_public_values()
    {
        using var host = new HeadlessHost();
        var mark = new ReleaseGameplayEffectMarkEvent();
        mark.SaveTargetCatcher(new CatchAreaCircle2D
        {
            Owner = Entity(),
            radius = 2.5f,
            offset = new(1, -2),
            checkLayer = new(6),
            centerType = EffectCenterType.WorldSpace,
        });
        Assert.Equal("""{"checkLayer":6,"radius":2.5,"offset":{"X":1,"Y":-2},"centerType":1}""", mark.jsonTargetCatcher.Data);
        var read = (CatchAreaCircle2D)mark.LoadTargetCatcher()!;
        Assert.Equal((2.5f, new Vector2(1, -2), 6, EffectCenterType.WorldSpace), (read.radius, read.offset, read.checkLayer.Bits, read.centerType));
        Assert.NotSame(read, mark.LoadTargetCatcher());
    }

    [Fact]
    public void RotatePoint_rotates_counter_clockwise() =>
        Assert.Equal(0, Vector2.Distance(new(1, 2), DebugExtension.RotatePoint(new(1, 1), new(2, 1), 90)), 0.0001f);
}
