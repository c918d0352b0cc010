namespace GAS.Runtime;

/// <summary>Lets handlers change a number.</summary>
public delegate void NumberValueRef(ref float value);

/// <summary>One application of an effect to one entity: who applied it, how long it has been running, its stacks and what it has brought along.</summary>
public class GameplayEffectSpec
{
    private Dictionary<GameplayTag, float>? valuesByTag;
    private Dictionary<string, float>? valuesByName, records;
    private List<GameplayCueDurationalSpec>? durationalCues;

    // A double, since it is a sum over thousands of frames.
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

    /// <summary>Never raised: a refusal is only logged.</summary>
    public event Action<AbilitySystemComponent, GameplayEffectSpec>? onImmunity
    {
        add { }
        remove { }
    }

    /// <summary>The old and the new count.</summary>
    public event Action<int, int>? onStackCountChanged;

    private event NumberValueRef? onBaseDamageChanged;

    /// <summary>The rule behind it.</summary>
    public GameplayEffect GameplayEffect { get; }

    /// <summary>When it became active or its time began anew, in unscaled seconds since the start.</summary>
    public float ActivationTime { get; private set; }

    /// <summary>How much of its time is over.</summary>
    public float ActivationDurationTime
    {
        get => (float)elapsed;
        set => elapsed = value;
    }

    public float Level { get; private set; }

    /// <summary>Who applied it.</summary>
    public AbilitySystemComponent Source { get; private set; } = null!;

    /// <summary>Who carries it.</summary>
    public AbilitySystemComponent Owner { get; private set; } = null!;

    public bool IsApplied { get; private set; }

    /// <summary>Applied, and the owner has the tags that it needs.</summary>
    public bool IsActive { get; private set; }

    // The game sets these before the effect is applied; instant effects note them in the attributes that they change.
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

    /// <summary>Shared with the effect; see <see cref="SetModifiers"/>.</summary>
    public GameplayEffectModifier[] Modifiers { get; private set; }
    public GrantedAbilitySpecFromEffect[] GrantedAbilitySpec { get; private set; } = [];
    public GameplayEffectStacking Stacking { get; private set; }

    // Current values by full name when it was applied; one map when somebody applied it to itself.
    public IReadOnlyDictionary<string, float> SnapshotSourceAttributes { get; private set; } = AttributeSnapshot.Empty;
    public IReadOnlyDictionary<string, float> SnapshotTargetAttributes { get; private set; } = AttributeSnapshot.Empty;

    public int StackCount { get; private set; } = 1;

    /// <summary>A record for the game; emptied with each new stack.</summary>
    public Dictionary<string, float> AttRecordDic => records ??= [];

    /// <summary>In seconds; -1 for an effect without end.</summary>
    public float DurationRemaining => DurationPolicy == EffectsDurationPolicy.Infinite ? -1 : (float)Math.Max(0, Duration - elapsed);

    /// <summary>It is in its owner's list and has told its cues so; the last steps are still to come.</summary>
    internal bool IsAdded { get; private set; }

    /// <summary>By how much it has outrun its duration.</summary>
    internal double Excess => elapsed - Duration;

    /// <summary>No time passes for it yet: it became active in this frame.</summary>
    internal bool IsStarting => activationFrame == Time.Frame || Time.UnscaledNow < ActivationTime;

    private bool IsLasting => DurationPolicy is EffectsDurationPolicy.Infinite or EffectsDurationPolicy.Duration;

    /// <summary>Binds it to both sides and takes down their attributes. Abilities that it grants reach the owner now.</summary>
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

    /// <summary>Its full duration begins.</summary>
    public void Activate()
    {
        if (IsActive)
            return;
        IsActive = true;
        RefreshDuration();
        Play(GameplayEffect.CueOnActivate);
        TellCues(static cue => cue.OnGameplayEffectActivate());
        // Each of these may have ended it again, and then the rest would stay for ever.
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
        TellCues(static cue => cue.OnGameplayEffectDeactivate());
        Owner.GameplayTagAggregator.RestoreGameplayEffectDynamicTags(this);
        foreach (GrantedAbilitySpecFromEffect granted in GrantedAbilitySpec)
        {
            if (granted.DeactivationPolicy == GrantedAbilityDeactivationPolicy.SyncWithEffect)
                Owner.AbilityContainer.EndAbility(granted.AbilityName);
        }
    }

    /// <summary>One frame of an active effect.</summary>
    public void Tick()
    {
        if (DurationPolicy != EffectsDurationPolicy.Infinite && !IsStarting)
            elapsed += (double)Time.Delta * GameplayAbilitySystem.GAS.Speed;
        PeriodTicker?.Tick();
    }

    /// <summary>Does what an instant effect does: of itself, or of the effect that executes it in each period.</summary>
    public void TriggerOnExecute()
    {
        Owner.GameplayEffectContainer.RemoveGameplayEffectWithAnyTags(GameplayEffect.TagContainer.RemoveGameplayEffectsWithTags, null);
        Owner.ApplyModFromInstantGameplayEffect(this);
        Play(GameplayEffect.CueOnExecute);
        if (AttributeThreshold.IsCrossed(this))
            AttributeThreshold.Follow(this);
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
            if (cue != null && cue.ApplyFrom(this) is { } made)
                cues.Add(made);
        }

        durationalCues = cues;
        TellCues(static cue => cue.OnAdd());
    }

    public void TriggerOnRemove()
    {
        IsAdded = false;
        Play(GameplayEffect.CueOnRemove);
        TellCues(static cue => cue.OnRemove());
        durationalCues = null;
        foreach (GrantedAbilitySpecFromEffect granted in GrantedAbilitySpec)
        {
            if (granted.RemovePolicy == GrantedAbilityRemovePolicy.SyncWithEffect)
                Withdraw(granted);
        }
    }

    public void TriggerOnTick()
    {
        if (IsLasting)
            TellCues(static cue => cue.OnTick());
    }

    /// <summary>Does nothing.</summary>
    public void TriggerOnImmunity() { }

    /// <summary>One more application; tells whether the count has changed.</summary>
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

    /// <summary>Its time begins anew.</summary>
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

    /// <summary>Modifiers of its own: give it a changed copy of the array, never the array itself.</summary>
    public void SetModifiers(GameplayEffectModifier[] modifiers) => Modifiers = modifiers;

    public void SetStacking(GameplayEffectStacking stacking) => Stacking = stacking;

    /// <summary>Grants these abilities to the owner.</summary>
    public void SetGrantedAbility(GrantedAbilityFromEffect[] grantedAbility) =>
        GrantedAbilitySpec = grantedAbility.Length == 0 ? [] : [.. grantedAbility.Where(granted => granted.Ability != null).Select(granted => granted.CreateSpec(this))];

    // Values for the magnitude calculations that ask whoever applied the effect.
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

    /// <summary>For the game's damage formula: the handlers change the value.</summary>
    public void OnBaseDamageChanged(ref float damageValue) => onBaseDamageChanged?.Invoke(ref damageValue);

    /// <summary>The last steps, each once however often somebody asks.</summary>
    internal void Leave()
    {
        DisApply();
        if (IsAdded)
            TriggerOnRemove();
    }

    /// <summary>Its time is over.</summary>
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
                // Attributes may depend on the count.
                if (StackCount != old)
                    Owner.GameplayEffectContainer.GameplayEffectDirty();
                break;
            case ExpirationPolicy.RefreshDuration:
                RefreshDuration();
                break;
        }
    }

    private static void Withdraw(GrantedAbilitySpecFromEffect granted)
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

    private void TellCues(Action<GameplayCueDurationalSpec> tell)
    {
        // A cue may remove the effect, and with it all the others.
        List<GameplayCueDurationalSpec>? cues = durationalCues;
        for (int i = 0; i < cues?.Count && cues == durationalCues; i++)
            Guarded.Run(cues[i], tell);
    }
}
