
namespace GAS.Runtime;

/// <summary>
/// Makes a scene object an entity of the ability system, with abilities, effects, attributes and tags. Main thread only; listeners are
/// invoked synchronously.
/// </summary>
public class AbilitySystemComponent : StageBehaviour, IAbilitySystemComponent
{
    [Stored] private AbilitySystemComponentPreset? preset;

    // The frame in which the entity was last switched off, and the life of its object that ended then.
    private int offFrame = -1, life;

    // Over once the entity is back in its pool.
    private Lease<AbilitySystemComponent> lease;

    /// <summary>
    /// True while a recorded fight is replayed: effects are still added and removed, but don't change this entity's attributes. Current values don't follow
    /// base values either: set them directly.
    /// </summary>
    public bool IsReplay;

    public AbilitySystemComponent()
    {
        AbilityContainer = new AbilityContainer(this);
        GameplayEffectContainer = new GameplayEffectContainer(this);
        AttributeSetContainer = new AttributeSetContainer(this);
        GameplayTagAggregator = new GameplayTagAggregator(this);
    }

    /// <summary>The authored starting values. They aren't applied automatically: game code passes them to <see cref="Init"/>.</summary>
    public AbilitySystemComponentPreset? Preset => preset;

    /// <summary>The entity's level, which is also the default level of the effects that it applies.</summary>
    public int Level { get; protected set; }
    public GameplayEffectContainer GameplayEffectContainer { get; }
    public GameplayTagAggregator GameplayTagAggregator { get; }
    public AbilityContainer AbilityContainer { get; }
    public AttributeSetContainer AttributeSetContainer { get; }

    /// <summary>True between <see cref="Disable"/> and the next <see cref="Enable"/>.</summary>
    internal bool IsDisabled { get; private set; }

    /// <summary>Changes when the entity is switched off, usually because it died. Its pool may give it to its next owner at once.</summary>
    internal int LifeNumber { get; private set; }

    /// <summary>
    /// True for the rest of the frame in which the entity was switched off, and while it lies in its pool. The blow that killed it often brings more effects,
    /// and projectiles arrive late: its next life must be spared. Once its pool has handed it out, or after <see cref="Init"/>, game code may prepare it.
    /// </summary>
    internal bool IsDying => IsDisabled && (offFrame == Time.Frame || lease.IsOver) && (this == null || SceneObject.Life == life);

    public void SetPreset(AbilitySystemComponentPreset ascPreset) => preset = ascPreset;

    /// <summary>
    /// Sets the level, replaces the fixed tags, and adds attribute sets and abilities; null arguments are skipped. A pooled entity keeps the
    /// attributes and abilities that it already has. Call this first if you prepare it while it lies in a pool: it may reject effects until then.
    /// </summary>
    public void Init(GameplayTag[]? baseTags, Type[]? attrSetTypes, AbilityAsset[]? baseAbilities, int level)
    {
        offFrame = -1;
        lease = new(this);
        Level = level;
        if (baseTags != null)
            GameplayTagAggregator.Init(baseTags);
        foreach (Type type in attrSetTypes ?? [])
            AttributeSetContainer.AddAttributeSet(type);
        foreach (AbilityAsset asset in baseAbilities ?? [])
        {
            if (AbilityFactory.Create(asset) is { } ability)
                AbilityContainer.GrantAbility(ability);
        }
    }

    public void SetLevel(int level) => Level = level;

    /// <summary>Undoes <see cref="Disable"/>. Runs automatically when the component is enabled.</summary>
    public void Enable()
    {
        IsDisabled = false;
        GameplayTagAggregator.Enable();
        AttributeSetContainer.Enable();
        // Game code may have prepared the entity with effects and fixed tags while it was off.
        GameplayEffectContainer.RefreshGameplayEffectState();
    }

    /// <summary>Cancels all abilities, removes all effects and stops updating attributes. Runs automatically when the component is disabled.</summary>
    public void Disable()
    {
        IsDisabled = true;
        offFrame = Time.Frame;
        LifeNumber++;
        AttributeSetContainer.Disable();
        AbilityContainer.CancelAllAbilities();
        GameplayEffectContainer.ClearGameplayEffect();
        // A callback may have switched the entity on again.
        if (IsDisabled)
            GameplayTagAggregator.Disable();
    }

    public void Tick()
    {
        AbilityContainer.Tick();
        GameplayEffectContainer.Tick();
    }

    public bool HasTag(GameplayTag tag) => GameplayTagAggregator.HasTag(tag);

    public bool HasAllTags(GameplayTagSet tags) => GameplayTagAggregator.HasAllTags(tags);

    public bool HasAnyTags(GameplayTagSet tags) => GameplayTagAggregator.HasAnyTags(tags);

    public void AddFixedTags(GameplayTagSet tags) => GameplayTagAggregator.AddFixedTag(tags);

    public void AddFixedTag(GameplayTag gameplayTag) => GameplayTagAggregator.AddFixedTag(gameplayTag);

    public void RemoveFixedTags(GameplayTagSet tags) => GameplayTagAggregator.RemoveFixedTag(tags);

    public void RemoveFixedTag(GameplayTag gameplayTag) => GameplayTagAggregator.RemoveFixedTag(gameplayTag);

    /// <summary>
    /// Applies an effect with this entity as its source. Returns the spec that is now on the target, or null if the effect was rejected or was
    /// instant.
    /// </summary>
    public GameplayEffectSpec? ApplyGameplayEffectTo(GameplayEffect? gameplayEffect, AbilitySystemComponent target) =>
        gameplayEffect == null ? null : ApplyGameplayEffectTo(gameplayEffect.CreateSpec(), target);

    /// <summary>Applies a spec that the caller has prepared. Returns the spec that is now on the target, or null if rejected or instant.</summary>
    public GameplayEffectSpec? ApplyGameplayEffectTo(GameplayEffectSpec gameplayEffectSpec, AbilitySystemComponent target) =>
        target.GameplayEffectContainer.AddGameplayEffectSpec(this, gameplayEffectSpec);

    /// <summary>Applies the effect at the given level instead of this entity's. Returns null if it was rejected or was instant.</summary>
    public GameplayEffectSpec? ApplyGameplayEffectTo(GameplayEffect? gameplayEffect, AbilitySystemComponent target, int effectLevel) =>
        gameplayEffect == null ? null : target.GameplayEffectContainer.AddGameplayEffectSpec(this, gameplayEffect, effectLevel);

    /// <summary>Applies an effect to this entity itself. Null if it was instant or rejected, and in the frame in which the entity was switched off.</summary>
    public GameplayEffectSpec? ApplyGameplayEffectToSelf(GameplayEffect? gameplayEffect) => ApplyGameplayEffectTo(gameplayEffect, this);

    public GameplayEffectSpec? ApplyGameplayEffectToSelf(GameplayEffectSpec gameplayEffectSpec) => ApplyGameplayEffectTo(gameplayEffectSpec, this);

    /// <summary>Applies an instant effect's modifiers to this entity's base values.</summary>
    public void ApplyModFromInstantGameplayEffect(GameplayEffectSpec spec)
    {
        if (IsReplay)
            return;
        foreach (ref readonly GameplayEffectModifier modifier in spec.Modifiers.AsSpan())
        {
            if (AttributeSetContainer.Find(modifier.AttributeSetName, modifier.AttributeShortName) is { } attribute)
                ApplyModifier(spec, modifier, attribute);
        }
    }

    public void RemoveGameplayEffect(GameplayEffectSpec spec) => GameplayEffectContainer.RemoveGameplayEffectSpec(spec);

    public void RemoveGameplayEffectSpec(GameplayEffectSpec gameplayEffectSpec) => RemoveGameplayEffect(gameplayEffectSpec);

    public void RemoveGameplayEffectWithAnyTags(GameplayTagSet tags) => GameplayEffectContainer.RemoveGameplayEffectWithAnyTags(tags, null);

    public void ClearGameplayEffect() => GameplayEffectContainer.ClearGameplayEffect();

    public CooldownTimer CheckCooldownFromTags(GameplayTagSet tags) => GameplayEffectContainer.CheckCooldownFromTags(tags);

    /// <summary>Returns a new dictionary of all current attribute values, keyed by full name.</summary>
    public Dictionary<string, float> DataSnapshot() => AttributeSetContainer.Snapshot();

    // These getters return null if the set or the attribute doesn't exist.
    public float? GetAttributeCurrentValue(string setName, string attributeShortName) =>
        AttributeSetContainer.GetAttributeCurrentValue(setName, attributeShortName);

    public float? GetAttributeCurrentValue(string? attSetAndShortName) => AttributeSetContainer.GetAttributeCurrentValue(attSetAndShortName);

    public float? GetAttributeBaseValue(string setName, string attributeShortName) => AttributeSetContainer.GetAttributeBaseValue(setName, attributeShortName);

    public AttributeValue? GetAttributeAttributeValue(string attrSetName, string attrShortName) =>
        AttributeSetContainer.GetAttributeAttributeValue(attrSetName, attrShortName);

    public CalculateMode? GetAttributeCalculateMode(string attrSetName, string attrShortName) =>
        AttributeSetContainer.GetAttributeCalculateMode(attrSetName, attrShortName);

    public T? AttrSet<T>() where T : AttributeSet => AttributeSetContainer.TryGetAttributeSet(out T? set) ? set : null;

    /// <summary>Grants the ability and returns its spec. If the entity already has an ability with that name, returns the existing spec.</summary>
    public AbilitySpec GrantAbility(AbstractAbility ability) => AbilityContainer.GrantPermanently(ability);

    public void RemoveAbility(string abilityName) => AbilityContainer.RemoveAbility(abilityName);

    /// <summary>Activates a granted ability. Returns false if it is unknown, already active, or blocked by tags, cost or cooldown.</summary>
    public bool TryActivateAbility(string abilityName, params object[] args) => AbilityContainer.TryActivateAbility(abilityName, args);

    public void TryEndAbility(string abilityName) => AbilityContainer.EndAbility(abilityName);

    public void TryCancelAbility(string abilityName) => AbilityContainer.CancelAbility(abilityName);

    protected override void OnEnabled()
    {
        life = SceneObject.Life;
        lease = new(this);
        GameplayAbilitySystem.GAS.Register(this);
        Enable();
    }

    protected override void OnDisabled()
    {
        Disable();
        // A callback may have switched the entity on again.
        if (!IsActive)
            GameplayAbilitySystem.GAS.Unregister(this);
    }

    // Whoever has aimed at this entity may still refer to it. It would keep its own last targets in memory, these theirs, and so on.
    protected override void OnDestroyed() => GameplayAbilitySystem.GAS.ForgetTargetsLater(AbilityContainer);

    private static void ApplyModifier(GameplayEffectSpec spec, in GameplayEffectModifier modifier, AttributeBase attribute)
    {
        if (!attribute.IsSupportOperation(modifier.Operation))
            throw new InvalidOperationException("Unsupported operation.");
        if (attribute.CalculateMode != CalculateMode.Stacking)
        {
            throw new InvalidOperationException("[MIR] Instant GameplayEffect Can Only Modify Stacking Mode Attribute! "
                + $"But {modifier.AttributeSetName}.{modifier.AttributeShortName} is {attribute.CalculateMode}");
        }

        float magnitude = modifier.CalculateMagnitude(spec, modifier.ModiferMagnitude), old = attribute.BaseValue;
        attribute.SetIsCrit(spec.IsCrit);
        attribute.SetCasterEntityId(spec.CasterId);
        attribute.SetGameplayEffectName(spec.GameplayEffect.GameplayEffectName);
        attribute.SetFromPet(spec.UsePetAttributes);
        attribute.SetBaseValue(modifier.Operation.Apply(old, magnitude));
        if (GASLog.IsLog)
        {
            GASLog.Info($"<color=#ff7f27>ApplyEffectModifier</color>  [{spec.GameplayEffect.GameplayEffectName}]    【{magnitude}】【{attribute.ShortName}】"
                + $"from [{old}] to [{attribute.BaseValue}]    Target[{GASLog.NameOf(spec.Owner)}]  Source[{GASLog.NameOf(spec.Source)}]    "
                + $"CritRate={spec.CritRate}{(spec.IsCrit ? "【暴击】" : "")}");
        }
    }
}
