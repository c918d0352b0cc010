using Engine.Animation;
using GAS;
using GAS.Runtime;
using QUON.Common;
using QUON.Config;

namespace Outpost;

/// <summary>Who a fighter is: the keys of its parts and weapon, and the colour of its cloth.</summary>
public sealed record FighterLook(string Name, string Body, string Hair, string Weapon, Color Color);

/// <summary>A character with the skills of the skill table. The ability system's cues animate it.</summary>
public sealed class Fighter : IDisposable
{
    public const float MaxHealth = 300, MaxMana = 100;

    /// <summary>How far apart two fighters stand.</summary>
    public const float Distance = 1.9f;

    private const float FadeMs = 150;

    private readonly AbilitySystemComponent entity;
    private readonly CharacterInstance character;

    /// <param name="side">-1 for the left, 1 for the right.</param>
    public Fighter(FighterLook look, Transform parent, int side, IReadOnlyList<ConfPveSkill> skills)
    {
        Name = look.Name;
        entity = new SceneObject(Name, parent).Add<AbilitySystemComponent>();
        entity.Transform.LocalPosition = new(side * Distance / 2, 0, 0);
        entity.Transform.LocalAngles = new(0, side * -90, 0);
        entity.Init([], [typeof(AS_Fight)], [], level: 1);
        entity.ApplyGameplayEffectToSelf(new GameplayEffect(Library.Data<GameplayEffectAsset>("effects/recovery")!));

        character = ActorManager.Instance.GetCharacterInstance(Figures.Describe(look.Body, look.Hair), root: entity.Transform)!;
        character.tran.LocalPosition = Vector3.Zero;
        character.Dye(look.Color);
        character.Arm(look.Weapon);
        // The skills use the model's own animations.
        character.AddLoadedCallBack(() => Learn(skills));
    }

    public static GameplayTag Beaten { get; } = new("State.Beaten");

    public string Name { get; }

    public float Health => Number("HP");

    public float Mana => Number("MP");

    public float Attack => Number("ATK");

    public bool HasFailed => character.loadFailed;

    public IReadOnlyList<GameplayEffectSpec> Effects => entity.GameplayEffectContainer.GameplayEffects();

    /// <summary>The fighter's tags without those that others imply: "State.Debuff.Burning", but not "State.Debuff".</summary>
    public IEnumerable<GameplayTag> Tags
    {
        get
        {
            GameplayTag[] all = [.. ReflectionHelper.GameplayTags.Where(entity.HasTag)];
            return all.Where(tag => !Array.Exists(all, other => other != tag && other.HasTag(tag)));
        }
    }

    public bool CanUse(string skill) => Health > 0 && Find(skill)?.CanActivate() == AbilityActivateResult.Success;

    public void Use(string skill, Fighter target)
    {
        if (!CanUse(skill))
            return;
        Find(skill)!.SetAbilityTarget(target.entity);
        entity.TryActivateAbility(skill);
    }

    public CooldownTimer CooldownOf(string skill) =>
        Find(skill) is { } ability ? entity.CheckCooldownFromTags(ability.Ability.Cooldown!.TagContainer.GrantedTags) : default;

    /// <summary>Plays what no cue plays: the fall, and what comes between two skills.</summary>
    public void Update(bool hasWon)
    {
        CharacterAnimator animator = character.GetAnimator()!;
        if (Health <= 0 && !entity.HasTag(Beaten))
        {
            entity.AddFixedTag(Beaten);
            // Otherwise the blow that has begun would still land.
            entity.AbilityContainer.CancelAllAbilities();
            character.PlayAnim("death", reStart: true);
        }
        else if (Health > 0 && (!animator.IsHasAnimPlaying() || hasWon && animator.GetAnimator()!.State == NameHash.Of("idle")))
        {
            character.PlayAnim(hasWon ? "cheer" : "idle", crossFade: true, crossFadeTime: FadeMs, reStart: true);
        }

        character.SetAnimSpeed(GameplayAbilitySystem.GAS.Speed);
    }

    public void Dispose()
    {
        ActorManager.Instance.RemoveInstance(character);
        if (entity != null)
            EngineObject.DestroyNow(entity.SceneObject);
    }

    private void Learn(IReadOnlyList<ConfPveSkill> skills)
    {
        IReadOnlyList<MotionClip> clips = character.GetAnimator()!.GetAnimator()?.Controller?.Clips ?? [];
        foreach (ConfPveSkill row in skills)
            entity.GrantAbility(Skills.Make(row, clips));
        character.PlayAnim("idle");
    }

    private TimelineAbilitySpec? Find(string skill) => (TimelineAbilitySpec?)entity.AbilityContainer.AbilitySpecs().GetValueOrDefault(skill);

    private float Number(string attribute) => entity.GetAttributeCurrentValue("AS_Fight", attribute) ?? 0;
}
