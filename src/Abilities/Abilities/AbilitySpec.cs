namespace GAS.Runtime;

/// <summary>
/// One entity's instance of an ability. Subclasses implement the behaviour; once activated, it stays active until it is ended or cancelled.
/// </summary>
public abstract class AbilitySpec(AbstractAbility ability, AbilitySystemComponent owner)
{
    private bool isEnding, isRemoved;

    private event Action<AbilityActivateResult>? OnActivateResult;

    private event Action? OnEndAbility, OnCancelAbility;

    /// <summary>The arguments of the last activation attempt. Emptied a minute after the owner was destroyed.</summary>
    public object[] AbilityArguments { get; private set; } = [];

    /// <summary>A slot for game code; the ability system never reads it.</summary>
    public object? UserData { get; set; }

    public AbstractAbility Ability { get; } = ability;
    public AbilitySystemComponent Owner { get; protected set; } = owner;
    public int Level { get; protected set; }
    public bool IsActive { get; private set; }

    /// <summary>The number of successful activations so far.</summary>
    public int ActiveCount { get; private set; }

    /// <summary>The cooldown effect that this ability applied last; null before the first one.</summary>
    public GameplayEffectSpec? CdEffectSpec { get; protected set; }

    /// <summary>How often game code and effects have granted the ability for longer than a run. The entity loses it when the last effect ends.</summary>
    internal int Grants { get; set; }

    // True if an effect has granted it for one run.
    internal bool IsLostAtEnd { get; set; }
    internal bool IsLostAtCancel { get; set; }

    /// <summary>Removes all listeners.</summary>
    public virtual void Dispose()
    {
        OnActivateResult = null;
        OnEndAbility = null;
        OnCancelAbility = null;
    }

    public virtual void SetLevel(int level) => Level = level;

    public virtual AbilityActivateResult CanActivate()
    {
        if (IsActive)
            return AbilityActivateResult.FailHasActivated;
        if (!MeetsTagRequirements())
            return AbilityActivateResult.FailTagRequirement;
        if (!CheckCost())
            return AbilityActivateResult.FailCost;
        return CheckCooldown().TimeRemaining > 0 ? AbilityActivateResult.FailCooldown : AbilityActivateResult.Success;
    }

    /// <summary>Whether the owner can pay the cost. Only instant costs are checked, and each modifier separately.</summary>
    protected virtual bool CheckCost()
    {
        GameplayEffect? cost = Ability.Cost;
        if (cost is not { DurationPolicy: EffectsDurationPolicy.Instant })
            return true;
        GameplayEffectSpec? spec = null;
        foreach (ref readonly GameplayEffectModifier modifier in cost.Modifiers.AsSpan())
        {
            if (modifier.Operation is not (GEOperation.Add or GEOperation.Minus))
                continue;
            // Skill buttons poll this every frame, so allocate a spec only when a calculation needs one.
            float magnitude = modifier.MMC == null
                ? modifier.ModiferMagnitude
                : modifier.CalculateMagnitude(spec ??= cost.CreateSpec(Owner, Owner, Level), modifier.ModiferMagnitude);
            if (Owner.GetAttributeCurrentValue(modifier.AttributeSetName, modifier.AttributeShortName) is { } current
                && modifier.Operation.Apply(current, magnitude) < 0)
                return false;
        }

        return true;
    }

    protected virtual CooldownTimer CheckCooldown() => Ability.Cooldown == null
        ? new CooldownTimer { Duration = Ability.CooldownTime }
        : Owner.CheckCooldownFromTags(Ability.Cooldown.TagContainer.GrantedTags);

    /// <summary>Pays the cost and starts the cooldown.</summary>
    public void DoCost()
    {
        if (Ability.Cost != null)
            Callbacks.Run(static spec => spec.Owner.ApplyGameplayEffectToSelf(spec.Ability.Cost), this);
        if (Ability.Cooldown == null)
            return;
        GameplayEffectSpec spec = Ability.Cooldown.CreateSpec();
        spec.SetDuration(Ability.CooldownTime);
        if (Owner.ApplyGameplayEffectToSelf(spec) is not { } cooldown)
            return;
        // It may have stacked onto the previous cooldown, which still has the old duration.
        cooldown.SetDuration(Ability.CooldownTime);
        CdEffectSpec = cooldown;
    }

    /// <summary>
    /// Activates the ability if <see cref="CanActivate"/> allows it. Fails in the frame in which the owner was switched off, and in its pool. Activation
    /// listeners are invoked before this returns.
    /// </summary>
    public virtual bool TryActivateAbility(params object[] args)
    {
        AbilityArguments = args;
        using var guard = new FeedbackGuard(Ability.Name);
        AbilityActivateResult result = CanActivate();
        if (result == AbilityActivateResult.Success && (isEnding || isRemoved || Owner.IsDying || FeedbackGuard.IsStopped))
            result = AbilityActivateResult.FailOtherReason;
        LogResult(result);
        if (result == AbilityActivateResult.Success)
            Activate(args);
        Callbacks.Run(ref OnActivateResult, result);
        return result == AbilityActivateResult.Success;
    }

    public virtual void TryEndAbility()
    {
        if (IsActive)
            Stop(static spec => spec.EndAbility(), ref OnEndAbility, IsLostAtEnd);
    }

    public virtual void TryCancelAbility()
    {
        if (IsActive)
            Stop(static spec => spec.CancelAbility(), ref OnCancelAbility, IsLostAtCancel);
    }

    public void Tick()
    {
        if (IsActive)
            AbilityTick();
    }

    /// <summary>Called every frame while the ability is active.</summary>
    protected virtual void AbilityTick() { }

    public abstract void ActivateAbility(params object[] args);

    public abstract void CancelAbility();

    public abstract void EndAbility();

    /// <summary>Adds a listener for every activation attempt, including failed ones.</summary>
    public void RegisterActivateResult(Action<AbilityActivateResult> callback) => OnActivateResult += callback;

    public void UnregisterActivateResult(Action<AbilityActivateResult> callback) => OnActivateResult -= callback;

    public void RegisterEndAbility(Action callback) => OnEndAbility += callback;

    public void UnregisterEndAbility(Action callback) => OnEndAbility -= callback;

    public void RegisterCancelAbility(Action callback) => OnCancelAbility += callback;

    public void UnregisterCancelAbility(Action callback) => OnCancelAbility -= callback;

    /// <summary>Called a minute after the owner was destroyed.</summary>
    internal virtual void ForgetTargets() => AbilityArguments = [];

    /// <summary>Called when the owner loses the ability. From then on it can't be activated.</summary>
    internal void Detach() => isRemoved = true;

    private void Activate(object[] args)
    {
        IsActive = true;
        ActiveCount++;
        Owner.GameplayTagAggregator.ApplyGameplayAbilityDynamicTag(this);
        // A reaction to the tags may have cancelled the ability.
        if (!IsActive)
            return;
        Callbacks.Run(static call => call.spec.ActivateAbility(call.args), (spec: this, args));
        if (Ability.DoCostImmediately)
            Callbacks.Run(static spec => spec.DoCost(), this);
    }

    private void Stop(Action<AbilitySpec> hook, ref Action? listeners, bool isLost)
    {
        IsActive = false;
        // A reaction to the tags can't start the next run before the hook has ended this one.
        isEnding = true;
        Owner.GameplayTagAggregator.RestoreGameplayAbilityDynamicTags(this);
        isEnding = false;
        Callbacks.Run(hook, this);
        Callbacks.Run(ref listeners);
        if (isLost && Grants == 0)
            Owner.AbilityContainer.Remove(this);
    }

    private bool MeetsTagRequirements()
    {
        if (!Owner.HasAllTags(Ability.Tag.ActivationRequiredTags) || Owner.HasAnyTags(Ability.Tag.ActivationBlockedTags))
            return false;
        foreach (AbilitySpec other in Owner.AbilityContainer.AbilitySpecs().Values)
        {
            if (other.IsActive && Ability.Tag.AssetTag.HasAnyTags(other.Ability.Tag.BlockAbilitiesWithTags))
                return false;
        }

        return true;
    }

    private void LogResult(AbilityActivateResult result)
    {
        if (!GASLog.IsLog)
            return;
        string? outcome = result switch
        {
            AbilityActivateResult.Success => "<color=#00ff00>【成功】</color>",
            AbilityActivateResult.FailHasActivated => "<color=#ff0000>【失败】</color>：技能激活中",
            AbilityActivateResult.FailTagRequirement => "<color=#ff0000>【失败】</color>：Tag不满足",
            AbilityActivateResult.FailCost => "<color=#ff0000>【失败】</color>：Cost不满足",
            AbilityActivateResult.FailCooldown => "<color=#ff0000>【失败】</color>：CD冷却中",
            AbilityActivateResult.FailOtherReason => "<color=#ff0000>【失败】</color>：其他原因失败",
            _ => null,
        };
        if (outcome != null)
            GASLog.Info($"<color=#55ffff>GASAbility_TryAct</color>  [{Ability.Name}] 【Source】={GASLog.NameOf(Owner)}  {outcome}");
    }
}

/// <summary>An ability spec with typed access to its ability.</summary>
public abstract class AbilitySpec<T>(T ability, AbilitySystemComponent owner) : AbilitySpec(ability, owner) where T : AbstractAbility
{
    public T Data { get; private set; } = ability;
}
