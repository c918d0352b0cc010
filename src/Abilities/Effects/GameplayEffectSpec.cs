namespace GAS.Runtime;

/// <summary>A handler that can modify a value in place.</summary>
public delegate void NumberValueRef(ref float value);

/// <summary>One application of an effect to one entity, with its source, elapsed time, stack count, cues and granted abilities.</summary>
public class GameplayEffectSpec
{
    private Dictionary<GameplayTag, float>? valuesByTag;
    private Dictionary<string, float>? valuesByName, records;
    private List<GameplayCueDurationalSpec>? durationalCues;

    // A double, because a float would drift when summed over thousands of frames.
    private double elapsed;
    private int activationFrame = -1;

    public GameplayEffectSpec(GameplayEffect gameplayEffect)
    {
        GameplayEffect = gameplayEffect;
        Duration = gameplayEffect.Duration;
        DurationPolicy = gameplayEffect.DurationPolicy;
        Stacking = gameplayEffect.Stacking;
        Modifiers = gameplayEffect.Modifiers;
        ModifierParametersAttribute = gameplayEffect.ModifierParametersAttribute;
        DamageRate = gameplayEffect.DamageRateValue;
        FixedDamage = gameplayEffect.FixedDamage;
        ReleaseRate = gameplayEffect.ReleaseRate;
        UsePetAttributes = gameplayEffect.UsePetAttributes;
        EffectDamageType = gameplayEffect.EffectDamageType;
        if (DurationPolicy != EffectsDurationPolicy.Instant)
            PeriodTicker = new GameplayEffectPeriodTicker(this);
    }

    /// <summary>Never raised: immunity is only logged.</summary>
    public event Action<AbilitySystemComponent, GameplayEffectSpec>? onImmunity
    {
        add { }
        remove { }
    }

    /// <summary>Raised with the old and the new stack count on each further application, even if the count is at its limit.</summary>
    public event Action<int, int>? onStackCountChanged;

    private event NumberValueRef? onBaseDamageChanged;

    /// <summary>The effect that this spec is an application of.</summary>
    public GameplayEffect GameplayEffect { get; }

    /// <summary>When the effect was activated or its duration last restarted, in unscaled seconds since startup.</summary>
    public float ActivationTime { get; private set; }

    /// <summary>The seconds of the duration that have elapsed.</summary>
    public float ActivationDurationTime
    {
        get => (float)elapsed;
        set => elapsed = value;
    }

    public float Level { get; private set; }

    /// <summary>The entity that applied the effect.</summary>
    public AbilitySystemComponent Source { get; private set; } = null!;

    /// <summary>The entity that the effect was applied to.</summary>
    public AbilitySystemComponent Owner { get; private set; } = null!;

    public bool IsApplied { get; private set; }

    /// <summary>True while the effect is applied and the owner has its ongoing required tags.</summary>
    public bool IsActive { get; private set; }

    // Game code sets IsCrit, CritRate and CasterId before applying the spec. Instant effects copy IsCrit and CasterId to the attributes they change.
    public bool IsCanCrit => true;
    public bool IsCrit { get; set; }
    public float CritRate { get; set; }
    public int CasterId { get; set; }

    public string ModifierParametersAttribute { get; }
    public double DamageRate { get; }
    public double FixedDamage { get; }
    public float ReleaseRate { get; }
    public bool UsePetAttributes { get; }
    public DamageType EffectDamageType { get; }

    public GameplayEffectPeriodTicker? PeriodTicker { get; }
    public float Duration { get; private set; }
    public EffectsDurationPolicy DurationPolicy { get; private set; }
    public GameplayEffectSpec? PeriodExecution { get; private set; }

    /// <summary>The modifiers. The array is shared with the effect: use <see cref="SetModifiers"/> instead of changing it.</summary>
    public GameplayEffectModifier[] Modifiers { get; private set; }
    public GrantedAbilitySpecFromEffect[] GrantedAbilitySpec { get; private set; } = [];
    public GameplayEffectStacking Stacking { get; private set; }

    // Current attribute values at the time of application, by full name. Both are the same object if the source is the owner.
    public IReadOnlyDictionary<string, float> SnapshotSourceAttributes { get; private set; } = AttributeSnapshot.Empty;
    public IReadOnlyDictionary<string, float> SnapshotTargetAttributes { get; private set; } = AttributeSnapshot.Empty;

    public int StackCount { get; private set; } = 1;

    /// <summary>Scratch values for game code; cleared each time another application stacks onto this spec.</summary>
    public Dictionary<string, float> AttRecordDic => records ??= [];

    /// <summary>The remaining time in seconds; -1 for an infinite effect.</summary>
    public float DurationRemaining => DurationPolicy == EffectsDurationPolicy.Infinite ? -1 : (float)Math.Max(0, Duration - elapsed);

    /// <summary>True between <see cref="TriggerOnAdd"/> and <see cref="TriggerOnRemove"/>.</summary>
    internal bool IsAdded { get; private set; }

    /// <summary>Seconds elapsed beyond the duration; negative while time remains.</summary>
    internal double Overrun => elapsed - Duration;

    /// <summary>True if no time should elapse yet: the effect was activated this frame, or its activation time is in the future.</summary>
    internal bool IsStarting => activationFrame == Time.Frame || Time.UnscaledNow < ActivationTime;

    private bool IsDurational => DurationPolicy is EffectsDurationPolicy.Infinite or EffectsDurationPolicy.Duration;

    /// <summary>Sets source, owner and level, snapshots both entities' attributes, and grants the effect's abilities to the owner.</summary>
    public void Init(AbilitySystemComponent source, AbilitySystemComponent owner, float level)
    {
        Source = source;
        Owner = owner;
        Level = level;
        if (DurationPolicy != EffectsDurationPolicy.Instant)
        {
            PeriodExecution = GameplayEffect.PeriodExecution?.CreateSpec(source, owner, 1);
            SetGrantedAbility(GameplayEffect.GrantedAbilities);
        }

        AttributeSnapshot snapshot = source.AttributeSetContainer.TakeSnapshot();
        SnapshotSourceAttributes = snapshot;
        SnapshotTargetAttributes = ReferenceEquals(source, owner) ? snapshot : owner.AttributeSetContainer.TakeSnapshot();
    }

    public void Apply()
    {
        if (IsApplied)
            return;
        IsApplied = true;
        if (GameplayEffect.CanRunning(Owner))
            Activate();
    }

    public void DisApply()
    {
        if (!IsApplied)
            return;
        IsApplied = false;
        Deactivate();
    }

    /// <summary>Activates the effect and restarts its duration.</summary>
    public void Activate()
    {
        if (IsActive)
            return;
        IsActive = true;
        RefreshDuration();
        Play(GameplayEffect.CueOnActivate);
        NotifyCues(static cue => cue.OnGameplayEffectActivate());
        // A cue or any step below may deactivate the effect; the remaining steps would then never be undone.
        if (IsActive)
            Owner.GameplayTagAggregator.ApplyGameplayEffectDynamicTag(this);
        if (IsActive)
            Owner.GameplayEffectContainer.RemoveGameplayEffectWithAnyTags(GameplayEffect.TagContainer.RemoveGameplayEffectsWithTags, this);
        foreach (GrantedAbilitySpecFromEffect granted in GrantedAbilitySpec)
        {
            if (IsActive && granted.ActivationPolicy == GrantedAbilityActivationPolicy.SyncWithEffect)
                Owner.AbilityContainer.TryActivateAbility(granted.AbilityName);
        }
    }

    public void Deactivate()
    {
        if (!IsActive)
            return;
        IsActive = false;
        Play(GameplayEffect.CueOnDeactivate);
        NotifyCues(static cue => cue.OnGameplayEffectDeactivate());
        Owner.GameplayTagAggregator.RestoreGameplayEffectDynamicTags(this);
        foreach (GrantedAbilitySpecFromEffect granted in GrantedAbilitySpec)
        {
            if (granted.DeactivationPolicy == GrantedAbilityDeactivationPolicy.SyncWithEffect)
                Owner.AbilityContainer.EndAbility(granted.AbilityName);
        }
    }

    /// <summary>Advances an active effect by one frame.</summary>
    public void Tick()
    {
        if (DurationPolicy != EffectsDurationPolicy.Infinite && !IsStarting)
            elapsed += (double)Time.Delta * GameplayAbilitySystem.GAS.Speed;
        PeriodTicker?.Tick();
    }

    /// <summary>Executes the effect once: for an instant effect on application, for a period execution once per period.</summary>
    public void TriggerOnExecute()
    {
        Owner.GameplayEffectContainer.RemoveGameplayEffectWithAnyTags(GameplayEffect.TagContainer.RemoveGameplayEffectsWithTags, null);
        Owner.ApplyModFromInstantGameplayEffect(this);
        Play(GameplayEffect.CueOnExecute);
        if (AttributeThreshold.IsCrossed(this))
            AttributeThreshold.ApplyFollowUps(this);
    }

    public void TriggerOnAdd()
    {
        IsAdded = true;
        Play(GameplayEffect.CueOnAdd);
        if (GameplayEffect.CueDurational.Length == 0 || !IsAdded)
            return;
        var cues = new List<GameplayCueDurationalSpec>(GameplayEffect.CueDurational.Length);
        foreach (GameplayCueDurational cue in GameplayEffect.CueDurational)
        {
            Guarded.Run((cue, spec: this, cues), static call =>
            {
                if (call.cue != null && call.cue.ApplyFrom(call.spec) is { } created)
                    call.cues.Add(created);
            });
        }

        durationalCues = cues;
        NotifyCues(static cue => cue.OnAdd());
    }

    public void TriggerOnRemove()
    {
        IsAdded = false;
        Play(GameplayEffect.CueOnRemove);
        NotifyCues(static cue => cue.OnRemove());
        durationalCues = null;
        foreach (GrantedAbilitySpecFromEffect granted in GrantedAbilitySpec)
        {
            if (granted.RemovePolicy == GrantedAbilityRemovePolicy.SyncWithEffect)
                RevokeAbility(granted);
        }
    }

    public void TriggerOnTick()
    {
        if (IsDurational)
            NotifyCues(static cue => cue.OnTick());
    }

    /// <summary>Does nothing.</summary>
    public void TriggerOnImmunity() { }

    /// <summary>Adds one stack. Returns true if the stack count changed.</summary>
    public bool RefreshStack()
    {
        int old = StackCount;
        RefreshStack(old + 1);
        records?.Clear();
        onStackCountChanged?.Invoke(old, StackCount);
        return StackCount != old;
    }

    public void RefreshStack(int stackCount)
    {
        if (stackCount > Stacking.limitCount)
        {
            Overflow();
            return;
        }

        StackCount = Math.Max(1, stackCount);
        if (Stacking.durationRefreshPolicy == DurationRefreshPolicy.RefreshOnSuccessfulApplication)
            RefreshDuration();
        if (Stacking.periodResetPolicy == PeriodResetPolicy.ResetOnSuccessfulApplication)
            PeriodTicker?.ResetPeriod();
    }

    /// <summary>Restarts the duration.</summary>
    public void RefreshDuration() => SetActivationTime(Time.UnscaledNow);

    public void RemoveSelf() => Owner.GameplayEffectContainer.RemoveGameplayEffectSpec(this);

    public void SetLevel(float level) => Level = level;

    public void SetActivationTime(float activationTime)
    {
        ActivationTime = activationTime;
        activationFrame = activationTime == Time.UnscaledNow ? Time.Frame : -1;
        elapsed = 0;
    }

    public void SetDuration(float duration) => Duration = duration;

    public void SetDurationPolicy(EffectsDurationPolicy durationPolicy) => DurationPolicy = durationPolicy;

    public void SetPeriodExecution(GameplayEffectSpec? periodExecution) => PeriodExecution = periodExecution;

    /// <summary>Replaces the modifiers for this spec only. Pass a modified copy, since the original array is shared with the effect.</summary>
    public void SetModifiers(GameplayEffectModifier[] modifiers) => Modifiers = modifiers;

    public void SetStacking(GameplayEffectStacking stacking) => Stacking = stacking;

    /// <summary>Grants these abilities to the owner.</summary>
    public void SetGrantedAbility(GrantedAbilityFromEffect[] grantedAbility) =>
        GrantedAbilitySpec = grantedAbility.Length == 0
            ? []
            : [.. grantedAbility.Where(granted => granted.Ability != null).Select(granted => granted.CreateSpec(this))];

    // Set-by-caller values, read by SetByCallerFromTagModCalculation and SetByCallerFromNameModCalculation.
    public void RegisterValue(GameplayTag tag, float value) => (valuesByTag ??= [])[tag] = value;

    public void RegisterValue(string name, float value) => (valuesByName ??= [])[name] = value;

    public bool UnregisterValue(GameplayTag tag) => valuesByTag != null && valuesByTag.Remove(tag);

    public bool UnregisterValue(string name) => valuesByName != null && valuesByName.Remove(name);

    public float? GetMapValue(GameplayTag tag) => valuesByTag != null && valuesByTag.TryGetValue(tag, out float value) ? value : null;

    public float? GetMapValue(string name) => valuesByName != null && valuesByName.TryGetValue(name, out float value) ? value : null;

    public void RegisterOnStackCountChanged(Action<int, int> callback) => onStackCountChanged += callback;

    public void UnregisterOnStackCountChanged(Action<int, int> callback) => onStackCountChanged -= callback;

    public void RegisterOnBaseDamageChanged(NumberValueRef callback) => onBaseDamageChanged += callback;

    public void UnregisterOnBaseDamageChanged(NumberValueRef callback) => onBaseDamageChanged -= callback;

    /// <summary>Lets the registered handlers adjust a damage value. Called by the game's damage formula.</summary>
    public void OnBaseDamageChanged(ref float damageValue) => onBaseDamageChanged?.Invoke(ref damageValue);

    /// <summary>Deactivates the effect and runs its removal steps. Safe to call more than once.</summary>
    internal void TearDown()
    {
        DisApply();
        if (IsAdded)
            TriggerOnRemove();
    }

    /// <summary>Applies the expiration policy when the duration has run out.</summary>
    internal void Expire()
    {
        if (GameplayEffect.Stacking.stackingType == StackingType.None)
        {
            RemoveSelf();
            return;
        }

        switch (GameplayEffect.Stacking.expirationPolicy)
        {
            case ExpirationPolicy.ClearEntireStack:
            case ExpirationPolicy.RemoveSingleStackAndRefreshDuration when StackCount <= 1:
                RemoveSelf();
                break;
            case ExpirationPolicy.RemoveSingleStackAndRefreshDuration:
                int old = StackCount;
                RefreshStack(old - 1);
                RefreshDuration();
                // Modifier magnitudes may depend on the stack count.
                if (StackCount != old)
                    Owner.GameplayEffectContainer.GameplayEffectDirty();
                break;
            case ExpirationPolicy.RefreshDuration:
                RefreshDuration();
                break;
        }
    }

    private static void RevokeAbility(GrantedAbilitySpecFromEffect granted)
    {
        if (GASLog.IsLog)
        {
            GASLog.Info($"<color=#d24cff>GASAbility_TryCancel</color>  [{granted.AbilityName}] 【Source】={GASLog.NameOf(granted.Owner)}"
                + $"  GrantedAbilities - 移除SyncWithEffect:  [{granted.SourceEffectSpec.GameplayEffect.GameplayEffectName}]");
        }

        granted.Owner.AbilityContainer.CancelAbility(granted.AbilityName);
        granted.Owner.AbilityContainer.RemoveAbility(granted.AbilityName);
    }

    private void Overflow()
    {
        foreach (GameplayEffect effect in Stacking.overflowEffects ?? [])
            Owner.ApplyGameplayEffectToSelf(effect);
        if (Stacking.durationRefreshPolicy != DurationRefreshPolicy.RefreshOnSuccessfulApplication)
            return;
        if (!Stacking.denyOverflowApplication)
            RefreshDuration();
        else if (Stacking.clearStackOnOverflow)
            RemoveSelf();
    }

    private void Play(GameplayCueInstant[] cues)
    {
        foreach (GameplayCueInstant cue in cues)
        {
            if (cue != null)
                Guarded.Run((cue, spec: this), static call => call.cue.ApplyFrom(call.spec));
        }
    }

    private void NotifyCues(Action<GameplayCueDurationalSpec> notify)
    {
        // A cue may remove the effect, which ends all of its cues; skip the rest then.
        List<GameplayCueDurationalSpec>? cues = durationalCues;
        for (int i = 0; i < cues?.Count && cues == durationalCues; i++)
            Guarded.Run(cues[i], notify);
    }
}
