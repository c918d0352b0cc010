using Engine.Physics;
using static Abilities.Tests.Fixture;

namespace Abilities.Tests;

public sealed class TargetTests
{
    [Theory]
    [InlineData(EffectCenterType.SelfOffset, 1, 12)]
    [InlineData(EffectCenterType.SelfOffset, -1, 8)]
    [InlineData(EffectCenterType.TargetOffset, 1, 102)]
    [InlineData(EffectCenterType.WorldSpace, -1, 2)]
    public void An_area_is_offset_from_its_centre_and_mirrored_by_a_negative_scale(EffectCenterType centre, float scale, float caughtAt)
    {
        using var host = new HeadlessHost();
        AbilitySystemComponent owner = Entity("owner"), target = Entity("target"), caught = Entity("caught");
        owner.Transform.Position = new(10, 0, 0);
        owner.Transform.LocalScale = new(scale, 1, 1);
        target.Transform.Position = new(100, 0, 0);
        caught.Transform.Position = new(caughtAt, 0, 0);
        caught.SceneObject.Add<Shape2D>().Size = new(0.1f, 0.1f);
        var box = new CatchAreaBox2D { offset = new(2, 0), size = new(1, 1), checkLayer = LayerSet.All, centerType = centre };
        var circle = new CatchAreaCircle2D { offset = new(2, 0), radius = 0.5f, checkLayer = LayerSet.All, centerType = centre };
        box.Init(owner);
        circle.Init(owner);
        Assert.Equal([caught], box.CatchTargets(target));
        Assert.Equal([caught], circle.CatchTargets(target));
        caught.Transform.Position += new Vector3(2, 0, 0);
        Assert.Empty(box.CatchTargets(target));
    }

    [Fact]
    public void A_box_rotates_with_its_owner()
    {
        using var host = new HeadlessHost();
        AbilitySystemComponent owner = Entity("owner");
        owner.Transform.Angles = new(0, 0, 60);
        var shape = new SceneObject("above").Add<Shape2D>();
        shape.Size = new(0.1f, 0.1f);
        shape.Transform.Position = new(0, 4, 0);
        Assert.Equal([shape], AbilityAreaUtil.OverlapBox2D(owner, default, new(10, 1), 30, LayerSet.All));
        Assert.Empty(AbilityAreaUtil.OverlapBox2D(owner, default, new(10, 1), 0, LayerSet.All));
    }

    [Fact]
    public void An_area_centred_on_a_destroyed_target_finds_nothing()
    {
        using var host = new HeadlessHost();
        AbilitySystemComponent owner = Entity("owner"), target = Entity("target");
        owner.SceneObject.Add<Shape2D>();
        var box = new CatchAreaBox2D { size = new(9, 9), checkLayer = LayerSet.All, centerType = EffectCenterType.TargetOffset };
        var results = new List<AbilitySystemComponent?> { owner };
        EngineObject.Destroy(target.SceneObject);
        host.Step();
        box.CatchTargetsNonAllocSafe(target, results);
        Assert.Empty(results);
        Assert.Empty(AbilityAreaUtil.OverlapCircle2D(null, default, 9, LayerSet.All));
    }

    [Fact]
    public void Unlock_conditions_are_described_and_validated()
    {
        var level = new UnlockCondition { SkillId = 1001, SkillLevel = 3, ActivationRequiredTags = [Tag("A.B"), default], ActivationBlockedTags = [Tag("C")] };
        Assert.Equal("技能1001等级>=3 && 具备Tags: A.B && 不具备Tags: C", level.GetDescription());
        var all = new UnlockConditionContainer
        {
            EnableUnlockConditions = true,
            Conditions = [level, new UnlockCondition { ConditionType = UnlockConditionType.SkillStarGreaterOrEqual, SkillId = 2 }],
        };
        Assert.EndsWith(" && 技能2星级>=0", all.GetAllConditionsDescription());
        Assert.Equal((true, false), (level.IsValid(), all.IsValid()));
        all.EnableUnlockConditions = false;
        Assert.Equal((true, "无解锁条件"), (all.IsValid(), all.GetAllConditionsDescription()));
    }
}
