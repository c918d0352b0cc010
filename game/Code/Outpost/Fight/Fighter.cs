using GAS.Runtime;
using QUON.Config;

namespace Outpost;

/// <summary>Somebody with the skills of the skill table.</summary>
public sealed class Fighter
{
    public const float MostHealth = 300, MostMana = 100;

    private const string Stunned = "State.Debuff.Stunned";

    private readonly AbilitySystemComponent entity;

    public Fighter(string name, Transform parent, IEnumerable<ConfPveSkill> skills)
    {
        Name = name;
        entity = new SceneObject(name, parent).Add<AbilitySystemComponent>();
        entity.Init([], [typeof(AS_Fight)], [.. skills.Select(MakeAbility)], level: 1);
        entity.ApplyGameplayEffectToSelf(new GameplayEffect(Library.Data<GameplayEffectAsset>("effects/recovery")!));
    }

    public string Name { get; }

    public float Health => Number("HP");

    public float Mana => Number("MP");

    public float Attack => Number("ATK");

    public IReadOnlyList<GameplayEffectSpec> Effects => entity.GameplayEffectContainer.GameplayEffects();

    public IEnumerable<GameplayTag> Tags => ReflectionHelper.GameplayTags.Where(entity.HasTag);

    public bool CanUse(string skill) => Health > 0 && Find(skill).CanActivate() == AbilityActivateResult.Success;

    public void Use(string skill, Fighter target)
    {
        if (!CanUse(skill))
            return;
        Find(skill).SetAbilityTarget(target.entity);
        entity.TryActivateAbility(skill);
    }

    public CooldownTimer CooldownOf(string skill) => entity.CheckCooldownFromTags(Find(skill).Ability.Cooldown!.TagContainer.GrantedTags);

    /// <summary>Makes an ability of a row: what it costs, how long it rests, and what it does to whom.</summary>
    private static TimelineAbilityAsset MakeAbility(ConfPveSkill row)
    {
        var asset = DataObject.Create<TimelineAbilityAsset>();
        asset.UniqueName = row.skill_name!;
        asset.FrameCount = row.total_time;
        asset.ActivationBlockedTags = [new(Stunned)];
        asset.CooldownTime = row.cd_time / 1000f;
        asset.Cooldown = Effect(row.skill_name + " rests", EffectsDurationPolicy.Duration);
        asset.Cooldown.GrantedTags = [new("Cooldown." + row.skill_name)];
        asset.Cost = Effect(row.skill_name + " costs", EffectsDurationPolicy.Instant);
        asset.Cost.Modifiers = [new("AS_Fight.MP", row.ap_cost, GEOperation.Minus, null)];

        var mark = new ReleaseGameplayEffectMarkEvent
        {
            startFrame = row.total_time / 2,
            gameplayEffectAssets = [.. row.effects.Select(name => Library.Data<GameplayEffectAsset>("effects/" + name)!)],
        };
        mark.SaveTargetCatcher(row.main_target_type == 0 ? new CatchSelf() : new CatchTarget());
        asset.ReleaseGameplayEffect.Add(new() { markEvents = [mark] });
        return asset;
    }

    private static GameplayEffectAsset Effect(string name, EffectsDurationPolicy policy)
    {
        var effect = DataObject.Create<GameplayEffectAsset>();
        (effect.Name, effect.DurationPolicy) = (name, policy);
        return effect;
    }

    private TimelineAbilitySpec Find(string skill) => (TimelineAbilitySpec)entity.AbilityContainer.AbilitySpecs()[skill];

    private float Number(string attribute) => entity.GetAttributeCurrentValue("AS_Fight", attribute) ?? 0;
}
