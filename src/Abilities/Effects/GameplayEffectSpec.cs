namespace GAS.Runtime;

/// <summary>A handler that can modify a value in place.</summary>
public delegate void NumberValueRef(ref float value);

/// <summary>One application of an effect to one entity, with its source, elapsed time, stack count, cues and granted abilities.</summary>
public class GameplayEffectSpec
{
    private Dictionary<GameplayTag, float>? valuesByTag;
    private Dictionary<string, float>? valuesByName, records;
    private List<GameplayCueDurationalSpec>? durationalCues;

    // The effect whose periods this spec executes. The values that its caller has set also count here.
    private GameplayEffectSpec? parent;

    // A double, because a float would drift when summed over thousands of frames.
    private double elapsed;

    public GameplayEffectSpec(GameplayEffect gameplayEffect)
    {
        GameplayEffect = gameplayEffect;
        Duration = gameplayEffect.Duration;
        DurationPolicy = gameplayEffect.DurationPolicy;
        Modifiers = gameplayEffect.Modifiers;
        Stacking = gameplayEffect.Stacking;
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

    // Game code sets IsCrit, CritRate and CasterId before applying the spec, and afterwards those of its PeriodExecution. Instant effects copy IsCrit and
    // CasterId to the attributes they change.
    public bool IsCanCrit => true;
    public bool IsCrit { get; set; }
    public float CritRate { get; set; }
    public int CasterId { get; set; }

    public string ModifierParametersAttribute => GameplayEffect.ModifierParametersAttribute;
    public double DamageRate => GameplayEffect.DamageRateValue;
    public double FixedDamage => GameplayEffect.FixedDamage;
    public float ReleaseRate => GameplayEffect.ReleaseRate;
    public bool UsePetAttributes => GameplayEffect.UsePetAttributes;
    public DamageType EffectDamageType => GameplayEffect.EffectDamageType;

    public GameplayEffectPeriodTicker? PeriodTicker { get; }
    public float Duration { get; private set; }
    public EffectsDurationPolicy DurationPolicy { get; private set; }
    public GameplayEffectSpec? PeriodExecution { get; private set; }

    /// <summary>The modifiers. The array is shared with the effect: use <see cref="SetModifiers"/> instead of changing it.</summary>
    public GameplayEffectModifier[] Modifiers { get; private set; }
    public GrantedAbilitySpecFromEffect[] GrantedAbilitySpec { get; private set; } = [];

    /// <summary>
    /// The stack limit and what a further application does. <see cref="SetStacking"/> replaces it for this spec only. The expiration
    /// always follows the effect's own policy.
    /// </summary>
    public GameplayEffectStacking Stacking { get; private set; }

    // Current attribute values at the time of application, by full name. Both are the same object if the source is the owner.
    public IReadOnlyDictionary<string, float> SnapshotSourceAttributes { get; private set; } = AttributeSnapshot.Empty;
    public IReadOnlyDictionary<string, float> SnapshotTargetAttributes { get; private set; } = AttributeSnapshot.Empty;

    public int StackCount { get; private set; } = 1;

    /// <summary>Scratch values for game code; cleared each time another application stacks onto this spec.</summary>
    public Dictionary<string, float> AttRecordDic => records ??= [];

    /// <summary>The remaining time in seconds; -1 for an infinite effect.</summary>
    public float DurationRemaining => DurationPolicy == EffectsDurationPolicy.Infinite ? -1 : (float)Math.Max(0, Duration - elapsed);

    /// <summary>True from the start of the effect's addition to that of its removal. It is still listed during its removal cues.</summary>
    internal bool IsAdded { get; private set; }

    /// <summary>Seconds elapsed beyond the duration; negative while time remains.</summary>
    internal double Overrun => elapsed - Duration;

    /// <summary>
    /// True if no time should elapse yet: the effect was activated this frame, or its activation time is in the future. This frame's time passed
    /// before the activation, so counting it would fire the periods and end the effect too early.
    /// </summary>
    internal bool IsStarting => Time.UnscaledNow <= ActivationTime;

    /// <summary>True once an application of a later frame has stacked onto this one. Each may restart the duration, but periods go on.</summary>
    internal bool IsRenewed { get; private set; }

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
            PeriodExecution?.parent = this;
            if (GameplayEffect.GrantedAbilities.Length > 0)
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
        // Each step may deactivate the effect again, for example if another effect removes all that grant its tag.
        if (IsActive)
            Owner.GameplayTagAggregator.ApplyGameplayEffectDynamicTag(this);
        if (IsActive)
            Owner.GameplayEffectContainer.RemoveGameplayEffectWithAnyTags(GameplayEffect.TagContainer.RemoveGameplayEffectsWithTags, this);
        foreach (GrantedAbilitySpecFromEffect granted in GrantedAbilitySpec)
        {
            if (IsActive && granted.ActivationPolicy == GrantedAbilityActivationPolicy.SyncWithEffect)
                Callbacks.Run(static granted => granted.Activate(), granted);
        }
    }

    public void Deactivate()
    {
        if (!IsActive)
            return;
        IsActive = false;
        Play(GameplayEffect.CueOnDeactivate);
        NotifyCues(static cue => cue.OnGameplayEffectDeactivate());
        if (!IsActive)
            Owner.GameplayTagAggregator.RestoreGameplayEffectDynamicTags(this);
        foreach (GrantedAbilitySpecFromEffect granted in GrantedAbilitySpec)
        {
            if (!IsActive && granted.DeactivationPolicy == GrantedAbilityDeactivationPolicy.SyncWithEffect)
                Callbacks.Run(static granted => granted.End(), granted);
        }
    }

    /// <summary>Advances an active effect by one frame.</summary>
    public void Tick()
    {
        if (DurationPolicy != EffectsDurationPolicy.Infinite && !IsStarting)
            elapsed += GameplayAbilitySystem.GAS.ScaledDelta;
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
        var created = new List<GameplayCueDurationalSpec>(GameplayEffect.CueDurational.Length);
        foreach (GameplayCueDurational cue in GameplayEffect.CueDurational)
        {
            Callbacks.Run(static call =>
            {
                if (call.cue != null && call.cue.ApplyFrom(call.spec) is { } cue)
                    call.created.Add(cue);
            }, (cue, spec: this, created));
        }

        durationalCues = created;
        NotifyCues(static cue => cue.OnAdd());
    }

    public void TriggerOnRemove()
    {
        Play(GameplayEffect.CueOnRemove);
        List<GameplayCueDurationalSpec>? cues = durationalCues;
        durationalCues = null;
        foreach (GameplayCueDurationalSpec cue in cues ?? [])
            Callbacks.Run(static cue => cue.OnRemove(), cue);
        ReleaseAbilities();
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
        IsRenewed |= !IsStarting;
        RefreshStack(old + 1);
        records?.Clear();
        Callbacks.Run(ref onStackCountChanged, (old, count: StackCount), static (listener, change) => listener(change.old, change.count));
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
        GrantedAbilitySpec = Array.ConvertAll(Array.FindAll(grantedAbility, static granted => granted.Ability != null), granted => granted.CreateSpec(this));

    // Set-by-caller values, read by SetByCallerFromTagModCalculation and SetByCallerFromNameModCalculation.
    public void RegisterValue(GameplayTag tag, float value) => (valuesByTag ??= [])[tag] = value;

    public void RegisterValue(string name, float value) => (valuesByName ??= [])[name] = value;

    public bool UnregisterValue(GameplayTag tag) => valuesByTag != null && valuesByTag.Remove(tag);

    public bool UnregisterValue(string name) => valuesByName != null && valuesByName.Remove(name);

    public float? GetMapValue(GameplayTag tag) => valuesByTag != null && valuesByTag.TryGetValue(tag, out float value) ? value : parent?.GetMapValue(tag);

    public float? GetMapValue(string name) => valuesByName != null && valuesByName.TryGetValue(name, out float value) ? value : parent?.GetMapValue(name);

    public void RegisterOnStackCountChanged(Action<int, int> callback) => onStackCountChanged += callback;

    public void UnregisterOnStackCountChanged(Action<int, int> callback) => onStackCountChanged -= callback;

    public void RegisterOnBaseDamageChanged(NumberValueRef callback) => onBaseDamageChanged += callback;

    public void UnregisterOnBaseDamageChanged(NumberValueRef callback) => onBaseDamageChanged -= callback;

    /// <summary>Lets the registered handlers adjust a damage value. Called by the game's damage formula.</summary>
    public void OnBaseDamageChanged(ref float damageValue)
    {
        foreach (NumberValueRef handler in Delegate.EnumerateInvocationList(onBaseDamageChanged))
        {
            try
            {
                handler(ref damageValue);
            }
            catch (Exception e)
            {
                Log.Exception(e);
            }
        }
    }

    /// <summary>Deactivates the effect and runs its removal steps. Safe to call more than once.</summary>
    internal void TearDown()
    {
        if (!IsAdded)
            return;
        IsAdded = false;
        DisApply();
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

    internal void ReleaseAbilities()
    {
        foreach (GrantedAbilitySpecFromEffect granted in GrantedAbilitySpec)
            Callbacks.Run(static granted => granted.Release(), granted);
        PeriodExecution?.ReleaseAbilities();
    }

    private void Overflow()
    {
        foreach (GameplayEffect effect in Stacking.overflowEffects ?? [])
            Callbacks.Run(static call => call.Owner.ApplyGameplayEffectToSelf(call.effect), (Owner, effect));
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
                Callbacks.Run(static call => call.cue.ApplyFrom(call.spec), (cue, spec: this));
        }
    }

    private void NotifyCues(Action<GameplayCueDurationalSpec> notify)
    {
        // A cue may remove the effect, which ends all of its cues; skip the rest then.
        List<GameplayCueDurationalSpec>? cues = durationalCues;
        for (int i = 0; i < cues?.Count && cues == durationalCues; i++)
            Callbacks.Run(notify, cues[i]);
    }
}
