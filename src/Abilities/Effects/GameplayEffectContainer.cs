using GAS.General;

namespace GAS.Runtime;

/// <summary>The effects on one entity. Decides whether an incoming effect is rejected, executed, stacked or added, and removes effects.</summary>
public class GameplayEffectContainer(AbilitySystemComponent owner)
{
    // Stops ClearGameplayEffect from looping forever when removing an effect applies a new one.
    private const int MaxClearRounds = 16;

    private readonly List<GameplayEffectSpec> specs = new(16);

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
        if (!effect.CanApplyTo(owner))
            return Reject(source, effect, "：目标不满足全部RequiredTags");
        if (effect.IsImmune(owner))
            return Reject(source, effect, "：目标包含任意ImmunityTags");
        if (effect.CounterValue > 0 && owner.GetAttributeCurrentValue(effect.AttributeCounter) >= effect.CounterValue)
            return Reject(source, effect, "：霸体等级不满足");

        int level = overwriteEffectLevel ? effectLevel : source.Level;
        if (effectSpec.DurationPolicy == EffectsDurationPolicy.Instant)
        {
            effectSpec.Init(source, owner, level);
            effectSpec.TriggerOnExecute();
            LogApplied(source, effectSpec, " ");
            return null;
        }

        string stacking;
        GameplayEffectSpec? existing;
        switch (effectSpec.Stacking.stackingType)
        {
            case StackingType.None:
                LogApplied(source, effectSpec, "");
                return AddNew(source, effectSpec, level);
            case StackingType.AggregateByTarget:
                existing = FindStack(effect, null);
                stacking = "ByTarget";
                break;
            case StackingType.AggregateBySource:
                existing = FindStack(effect, source);
                stacking = "BySource";
                break;
            default:
                return Reject(source, effect, "：未知异常");
        }

        if (existing == null)
        {
            LogApplied(source, effectSpec, "", "  新增堆叠【{0}】 堆叠类型【{1}】", stacking);
            return AddNew(source, effectSpec, level);
        }

        bool changed = existing.RefreshStack();
        CalcDurationWenStack(effect, existing);
        if (changed)
            GameplayEffectDirty();
        LogApplied(source, effectSpec, "", "  堆叠【{0}】已刷新【{1}】", stacking);
        return existing;
    }

    public void RemoveGameplayEffectSpec(GameplayEffectSpec spec)
    {
        spec.TearDown();
        if (!specs.Remove(spec))
            return;
        OnGamePlayEffectRemove?.Invoke(spec);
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
                RemoveGameplayEffectSpec(spec);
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
            if (spec.GameplayEffect.DurationPolicy == EffectsDurationPolicy.Infinite)
                return new CooldownTimer { TimeRemaining = -1 };
            if (spec.DurationRemaining > longest.TimeRemaining)
                longest = new CooldownTimer { TimeRemaining = spec.DurationRemaining, Duration = spec.Duration };
        }

        return longest;
    }

    /// <summary>Removes all effects, including those that callbacks add during the removal.</summary>
    public void ClearGameplayEffect()
    {
        for (int round = 0; specs.Count > 0; round++)
        {
            if (round == MaxClearRounds)
            {
                string last = specs[^1].GameplayEffect.GameplayEffectName;
                Log.Error($"Clearing the effects of \"{owner.Name}\" keeps applying new ones (last: \"{last}\"); dropping the rest.", owner);
                specs.Clear();
                break;
            }

            using (var all = new ScratchCopy<GameplayEffectSpec>(specs))
            {
                foreach (GameplayEffectSpec spec in all)
                    spec.TearDown();
            }

            specs.RemoveAll(static spec => !spec.IsAdded);
        }

        GameplayEffectDirty();
    }

    /// <summary>Recomputes the owner's attributes. Call it after changing an applied spec.</summary>
    public void GameplayEffectDirty() => OnGameplayEffectContainerIsDirty?.Invoke();

    public void RegisterOnGameplayEffectContainerIsDirty(Action action) => OnGameplayEffectContainerIsDirty += action;

    public void UnregisterOnGameplayEffectContainerIsDirty(Action action) => OnGameplayEffectContainerIsDirty -= action;

    public void ResisterOnGameplayEffectAdd(Action<GameplayEffectSpec> action) => OnGameplayEffectAdd += action;

    public void UnregisterOnGameplayEffectAdd(Action<GameplayEffectSpec> action) => OnGameplayEffectAdd -= action;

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

    private GameplayEffectSpec? FindStack(GameplayEffect effect, AbilitySystemComponent? source)
    {
        foreach (GameplayEffectSpec spec in specs)
        {
            if ((source is null || ReferenceEquals(spec.Source, source)) && spec.GameplayEffect.StackEqual(effect))
                return spec;
        }

        return null;
    }

    private GameplayEffectSpec? AddNew(AbilitySystemComponent source, GameplayEffectSpec spec, int level)
    {
        spec.Init(source, owner, level);
        specs.Add(spec);
        spec.TriggerOnAdd();
        // A cue may already have removed the effect; applying it then would grant its tags forever.
        if (specs.Contains(spec))
            spec.Apply();
        if (!specs.Contains(spec))
            return null;
        OnGameplayEffectAdd?.Invoke(spec);
        GameplayEffectDirty();
        return spec;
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

    private void LogApplied(AbilitySystemComponent source, GameplayEffectSpec spec, string gap, string stackText = "", string stacking = "")
    {
        if (!GASLog.IsLog)
            return;
        GASLog.Info($"<color=#fff200>ApplyEffectSpec</color>  [{spec.GameplayEffect.GameplayEffectName}]  "
            + $"【Source】= {GASLog.NameOf(source)}   【Target】={GASLog.NameOf(owner)}"
            + $"{gap}【{spec.DurationPolicy}】" + string.Format(stackText, spec.Stacking.stackingCodeName, stacking));
    }
}
