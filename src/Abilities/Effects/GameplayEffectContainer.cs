using GAS.General;

namespace GAS.Runtime;

/// <summary>The effects on one entity. Decides whether an incoming effect is rejected, executed, stacked or added, and removes effects.</summary>
public class GameplayEffectContainer(AbilitySystemComponent owner)
{
    private readonly List<GameplayEffectSpec> specs = new(16);
    private bool isClearing;

    /// <summary>Raised when an effect is added, removed, activated or deactivated, or its stack count changes.</summary>
    private event Action? OnGameplayEffectContainerIsDirty;

    private event Action<GameplayEffectSpec>? OnGameplayEffectAdd, OnGamePlayEffectRemove;

    /// <summary>Returns the container's own list, not a copy, in order of application.</summary>
    public List<GameplayEffectSpec> GameplayEffects() => specs;

    public void Tick()
    {
        using var all = new ScratchCopy<GameplayEffectSpec>(specs);
        foreach (GameplayEffectSpec spec in all)
        {
            if (spec.IsActive)
                spec.Tick();
        }
    }

    /// <summary>Applies the effect at the given level instead of the source's.</summary>
    public GameplayEffectSpec? AddGameplayEffectSpec(AbilitySystemComponent source, GameplayEffect effect, int effectLevel) =>
        AddGameplayEffectSpec(source, effect.CreateSpec(), overwriteEffectLevel: true, effectLevel);

    /// <summary>
    /// Applies an effect to the owner. Returns the new spec, or the existing one that it stacked onto. Returns null if the effect was rejected
    /// or was instant.
    /// </summary>
    public GameplayEffectSpec? AddGameplayEffectSpec(AbilitySystemComponent source, GameplayEffectSpec effectSpec,
        bool overwriteEffectLevel = false, int effectLevel = 0)
    {
        GameplayEffect effect = effectSpec.GameplayEffect;
        if (effectSpec.IsAdded)
        {
            throw new InvalidOperationException(
                $"This spec of \"{effect.GameplayEffectName}\" is already applied to \"{effectSpec.Owner.Name}\". Create a new spec for each application.");
        }

        if (owner.IsDying)
            return Reject(source, effect, "：目标已停用");
        using var guard = new FeedbackGuard(effect.GameplayEffectName);
        if (FeedbackGuard.IsStopped)
            return null;
        return Add(source, effectSpec, overwriteEffectLevel ? effectLevel : source.Level);
    }

    public void RemoveGameplayEffectSpec(GameplayEffectSpec spec)
    {
        if (spec.IsAdded && !ReferenceEquals(spec.Owner, owner))
        {
            spec.RemoveSelf();
            return;
        }

        spec.TearDown();
        // The removal's callbacks may have removed the effect already, for example by switching the owner off.
        if (!specs.Remove(spec))
            return;
        Callbacks.Run(ref OnGamePlayEffectRemove, spec);
        GameplayEffectDirty();
    }

    /// <summary>Removes the effects that have any of these tags among their asset tags or granted tags.</summary>
    public void RemoveGameplayEffectWithAnyTags(GameplayTagSet tags, GameplayEffectSpec? ignoreSpec)
    {
        if (tags.Empty)
            return;
        using var all = new ScratchCopy<GameplayEffectSpec>(specs);
        foreach (GameplayEffectSpec spec in all)
        {
            if (spec != ignoreSpec
                && (spec.GameplayEffect.TagContainer.AssetTags.HasAnyTags(tags) || spec.GameplayEffect.TagContainer.GrantedTags.HasAnyTags(tags)))
                spec.RemoveSelf();
        }
    }

    /// <summary>Activates or deactivates each effect, depending on whether the owner has its ongoing required tags.</summary>
    public void RefreshGameplayEffectState()
    {
        bool changed = false;
        using var all = new ScratchCopy<GameplayEffectSpec>(specs);
        foreach (GameplayEffectSpec spec in all)
        {
            if (!spec.IsApplied || spec.IsActive == spec.GameplayEffect.CanRunning(owner))
                continue;
            if (spec.IsActive)
                spec.Deactivate();
            else
                spec.Activate();
            changed = true;
        }

        if (changed)
            GameplayEffectDirty();
    }

    /// <summary>Returns the longest cooldown among the active effects that grant one of these tags. Tags must match exactly.</summary>
    public CooldownTimer CheckCooldownFromTags(GameplayTagSet tags)
    {
        var longest = new CooldownTimer();
        foreach (GameplayEffectSpec spec in specs)
        {
            if (!spec.IsActive || !Intersects(spec.GameplayEffect.TagContainer.GrantedTags.Tags, tags.Tags))
                continue;
            // The definition's policy, not the spec's: a timeline clip makes its spec infinite, which must not hide the real cooldowns.
            if (spec.GameplayEffect.DurationPolicy == EffectsDurationPolicy.Infinite)
                return new CooldownTimer { TimeRemaining = -1 };
            if (spec.DurationRemaining > longest.TimeRemaining)
                longest = new CooldownTimer { TimeRemaining = spec.DurationRemaining, Duration = spec.Duration };
        }

        return longest;
    }

    /// <summary>Removes all effects. Lasting ones that callbacks apply meanwhile are rejected.</summary>
    public void ClearGameplayEffect()
    {
        isClearing = true;
        using var all = new ScratchCopy<GameplayEffectSpec>(specs);
        foreach (GameplayEffectSpec spec in all)
            spec.TearDown();
        specs.RemoveAll(static spec => !spec.IsAdded);
        isClearing = false;
        GameplayEffectDirty();
    }

    /// <summary>Recomputes the owner's attributes. Call it after changing an applied spec.</summary>
    public void GameplayEffectDirty()
    {
        owner.AttributeSetContainer.EffectsChanged();
        Callbacks.Run(ref OnGameplayEffectContainerIsDirty);
    }

    public void RegisterOnGameplayEffectContainerIsDirty(Action action) => OnGameplayEffectContainerIsDirty += action;

    public void UnregisterOnGameplayEffectContainerIsDirty(Action action) => OnGameplayEffectContainerIsDirty -= action;

    public void ResisterOnGameplayEffectAdd(Action<GameplayEffectSpec> action) => OnGameplayEffectAdd += action;

    public void UnregisterOnGameplayEffectAdd(Action<GameplayEffectSpec> action) => OnGameplayEffectAdd -= action;

    /// <summary>
    /// Adds a listener for single effects. When all go at once, by <see cref="ClearGameplayEffect"/> or because the owner is switched off, only the
    /// listeners of <see cref="RegisterOnGameplayEffectContainerIsDirty"/> are invoked.
    /// </summary>
    public void ResisterOnGamePlayEffectRemove(Action<GameplayEffectSpec> action) => OnGamePlayEffectRemove += action;

    public void UnregisterOnGamePlayEffectRemove(Action<GameplayEffectSpec> action) => OnGamePlayEffectRemove -= action;

    private static bool Intersects(GameplayTag[] a, GameplayTag[] b)
    {
        foreach (GameplayTag tag in a)
        {
            if (Array.IndexOf(b, tag) >= 0)
                return true;
        }

        return false;
    }

    private GameplayEffectSpec? Add(AbilitySystemComponent source, GameplayEffectSpec spec, int level)
    {
        GameplayEffect effect = spec.GameplayEffect;
        if (!effect.CanApplyTo(owner))
            return Reject(source, effect, "：目标不满足全部RequiredTags");
        if (effect.IsImmune(owner))
            return Reject(source, effect, "：目标包含任意ImmunityTags");
        if (effect.CounterValue > 0 && owner.GetAttributeCurrentValue(effect.AttributeCounter) >= effect.CounterValue)
            return Reject(source, effect, "：霸体等级不满足");

        if (spec.DurationPolicy == EffectsDurationPolicy.Instant)
        {
            spec.Init(source, owner, level);
            spec.TriggerOnExecute();
            LogApplied(source, spec, " ");
            return null;
        }

        StackingType stacking = spec.Stacking.stackingType;
        if (stacking is not (StackingType.None or StackingType.AggregateByTarget or StackingType.AggregateBySource))
            return Reject(source, effect, "：未知异常");
        if (FindStack(source, spec) is { } existing)
            return AddToStack(source, spec, existing);
        if (isClearing)
            return Reject(source, effect, "：正在清除全部效果");
        LogApplied(source, spec, "", stacking == StackingType.None ? "" : "  新增堆叠【{0}】 堆叠类型【{1}】");
        return AddNew(source, spec, level);
    }

    /// <summary>Returns the effect that the spec stacks onto, or null.</summary>
    private GameplayEffectSpec? FindStack(AbilitySystemComponent source, GameplayEffectSpec spec)
    {
        StackingType stacking = spec.Stacking.stackingType;
        if (stacking == StackingType.None)
            return null;
        foreach (GameplayEffectSpec other in specs)
        {
            if (other.IsAdded
                && (stacking == StackingType.AggregateByTarget || ReferenceEquals(other.Source, source))
                && other.GameplayEffect.StackEqual(spec.GameplayEffect))
                return other;
        }

        return null;
    }

    private GameplayEffectSpec AddToStack(AbilitySystemComponent source, GameplayEffectSpec spec, GameplayEffectSpec existing)
    {
        bool changed = existing.RefreshStack();
        CalcDurationWenStack(spec.GameplayEffect, existing);
        if (changed)
            GameplayEffectDirty();
        LogApplied(source, spec, "", "  堆叠【{0}】已刷新【{1}】");
        return existing;
    }

    private GameplayEffectSpec? AddNew(AbilitySystemComponent source, GameplayEffectSpec spec, int level)
    {
        spec.Init(source, owner, level);
        // An ability that the effect has granted may have killed the owner.
        if (owner.IsDying)
        {
            spec.ReleaseAbilities();
            return null;
        }

        specs.Add(spec);
        spec.TriggerOnAdd();
        // A cue may already have removed the effect; applying it then would grant its tags forever.
        if (spec.IsAdded)
            spec.Apply();
        if (!spec.IsAdded)
            return null;
        Callbacks.Run(ref OnGameplayEffectAdd, spec);
        GameplayEffectDirty();
        return spec.IsAdded ? spec : null;
    }

    /// <summary>Adjusts the remaining time of an existing stack after another application, according to its duration handling policy.</summary>
    private static void CalcDurationWenStack(GameplayEffect gameplayEffect, GameplayEffectSpec gameplayEffectSpec)
    {
        float remaining = gameplayEffectSpec.DurationRemaining;
        float newDuration = gameplayEffect.Duration;
        bool takesNew = gameplayEffectSpec.GameplayEffect.Stacking.durationHandlingPolicy switch
        {
            EStackDurationHandlingPolicy.UseMaxRemainingTime => newDuration > remaining,
            EStackDurationHandlingPolicy.UseMinRemainingTime => newDuration < remaining,
            EStackDurationHandlingPolicy.UseNewRemainingTime => true,
            _ => false,
        };
        if (takesNew)
            gameplayEffectSpec.SetDuration(newDuration + (gameplayEffectSpec.Duration - remaining));
    }

    private GameplayEffectSpec? Reject(AbilitySystemComponent source, GameplayEffect effect, string reason)
    {
        if (GASLog.IsLog)
        {
            GASLog.Info($"<color=#fff200>ApplyEffectSpec</color>  [{effect.GameplayEffectName}]  "
                + $"【Source】= {GASLog.NameOf(source)}   【Target】={GASLog.NameOf(owner)}"
                + $"  <color=#FF0000>【失败】</color>{reason}");
        }

        return null;
    }

    private void LogApplied(AbilitySystemComponent source, GameplayEffectSpec spec, string gap, string stackText = "")
    {
        if (!GASLog.IsLog)
            return;
        string stacking = spec.Stacking.stackingType == StackingType.AggregateByTarget ? "ByTarget" : "BySource";
        GASLog.Info($"<color=#fff200>ApplyEffectSpec</color>  [{spec.GameplayEffect.GameplayEffectName}]  "
            + $"【Source】= {GASLog.NameOf(source)}   【Target】={GASLog.NameOf(owner)}"
            + $"{gap}【{spec.DurationPolicy}】" + string.Format(stackText, spec.Stacking.stackingCodeName, stacking));
    }
}
