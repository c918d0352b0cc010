using GAS.General;

namespace GAS.Runtime;

/// <summary>The effects that an entity carries: decides whether one is accepted, whether it executes, stacks or is added, and ends them.</summary>
public class GameplayEffectContainer(AbilitySystemComponent owner)
{
    // Ends the clearing of effects that answer their own removal with a new one.
    private const int ClearingRounds = 16;

    private readonly List<GameplayEffectSpec> specs = new(16);

    /// <summary>The effects, their activity or their stacks are no longer the same.</summary>
    private event Action? OnGameplayEffectContainerIsDirty;

    private event Action<GameplayEffectSpec>? OnGameplayEffectAdd, OnGamePlayEffectRemove;

    /// <summary>The living list, in order of application.</summary>
    public List<GameplayEffectSpec> GameplayEffects() => specs;

    public void Tick()
    {
        using var all = new Walk<GameplayEffectSpec>(specs);
        foreach (GameplayEffectSpec spec in all)
        {
            if (spec.IsActive)
                spec.Tick();
        }
    }

    /// <summary>The same with a level of its own instead of the source's.</summary>
    public GameplayEffectSpec? AddGameplayEffectSpec(AbilitySystemComponent source, GameplayEffect effect, int effectLevel) =>
        AddGameplayEffectSpec(source, effect.CreateSpec(), true, effectLevel);

    /// <summary>
    /// Applies an effect to the owner. Gives the spec that now stands for it: the new one, or the one on which it stacks. Null when
    /// it was refused, and also when it was instant and has executed.
    /// </summary>
    public GameplayEffectSpec? AddGameplayEffectSpec(AbilitySystemComponent source, GameplayEffectSpec effectSpec, bool overwriteEffectLevel = false, int effectLevel = 0)
    {
        GameplayEffect effect = effectSpec.GameplayEffect;
        if (!effect.CanApplyTo(owner))
            return Refuse(source, effect, "：目标不满足全部RequiredTags");
        if (effect.IsImmune(owner))
            return Refuse(source, effect, "：目标包含任意ImmunityTags");
        if (effect.CounterValue > 0 && owner.GetAttributeCurrentValue(effect.AttributeCounter) >= effect.CounterValue)
            return Refuse(source, effect, "：霸体等级不满足");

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
                return Refuse(source, effect, "：未知异常");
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
        spec.Leave();
        if (!specs.Remove(spec))
            return;
        OnGamePlayEffectRemove?.Invoke(spec);
        GameplayEffectDirty();
    }

    /// <summary>Removes the effects that are or grant any of these tags.</summary>
    public void RemoveGameplayEffectWithAnyTags(GameplayTagSet tags, GameplayEffectSpec? ignoreSpec)
    {
        if (tags.Empty)
            return;
        using var all = new Walk<GameplayEffectSpec>(specs);
        foreach (GameplayEffectSpec spec in all)
        {
            if (spec != ignoreSpec && (spec.GameplayEffect.TagContainer.AssetTags.HasAnyTags(tags) || spec.GameplayEffect.TagContainer.GrantedTags.HasAnyTags(tags)))
                RemoveGameplayEffectSpec(spec);
        }
    }

    /// <summary>Switches the effects on and off by the tags that they need from their owner.</summary>
    public void RefreshGameplayEffectState()
    {
        bool changed = false;
        using var all = new Walk<GameplayEffectSpec>(specs);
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

    /// <summary>The longest cooldown among the active effects that grant one of exactly these tags.</summary>
    public CooldownTimer CheckCooldownFromTags(GameplayTagSet tags)
    {
        var longest = new CooldownTimer();
        foreach (GameplayEffectSpec spec in specs)
        {
            if (!spec.IsActive || !Shares(spec.GameplayEffect.TagContainer.GrantedTags.Tags, tags.Tags))
                continue;
            if (spec.GameplayEffect.DurationPolicy == EffectsDurationPolicy.Infinite)
                return new CooldownTimer { TimeRemaining = -1 };
            if (spec.DurationRemaining > longest.TimeRemaining)
                longest = new CooldownTimer { TimeRemaining = spec.DurationRemaining, Duration = spec.Duration };
        }

        return longest;
    }

    /// <summary>Ends all effects at once, also those that are added meanwhile.</summary>
    public void ClearGameplayEffect()
    {
        for (int round = 0; specs.Count > 0; round++)
        {
            if (round == ClearingRounds)
            {
                Log.Error($"\"{owner.Name}\" gets new effects as fast as they are cleared, the last one \"{specs[^1].GameplayEffect.GameplayEffectName}\".", owner);
                specs.Clear();
                break;
            }

            using (var all = new Walk<GameplayEffectSpec>(specs))
            {
                foreach (GameplayEffectSpec spec in all)
                    spec.Leave();
            }

            specs.RemoveAll(static spec => !spec.IsAdded);
        }

        GameplayEffectDirty();
    }

    /// <summary>Makes the attributes follow anew; for the game when it has changed an effect.</summary>
    public void GameplayEffectDirty() => OnGameplayEffectContainerIsDirty?.Invoke();

    public void RegisterOnGameplayEffectContainerIsDirty(Action action) => OnGameplayEffectContainerIsDirty += action;

    public void UnregisterOnGameplayEffectContainerIsDirty(Action action) => OnGameplayEffectContainerIsDirty -= action;

    public void ResisterOnGameplayEffectAdd(Action<GameplayEffectSpec> action) => OnGameplayEffectAdd += action;

    public void UnregisterOnGameplayEffectAdd(Action<GameplayEffectSpec> action) => OnGameplayEffectAdd -= action;

    public void ResisterOnGamePlayEffectRemove(Action<GameplayEffectSpec> action) => OnGamePlayEffectRemove += action;

    public void UnregisterOnGamePlayEffectRemove(Action<GameplayEffectSpec> action) => OnGamePlayEffectRemove -= action;

    private static bool Shares(GameplayTag[] a, GameplayTag[] b)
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
        // A cue may have removed it already; what it brings would then stay for ever.
        if (specs.Contains(spec))
            spec.Apply();
        if (!specs.Contains(spec))
            return null;
        OnGameplayEffectAdd?.Invoke(spec);
        GameplayEffectDirty();
        return spec;
    }

    /// <summary>Changes the time that an effect still has after one more application.</summary>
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

    private GameplayEffectSpec? Refuse(AbilitySystemComponent source, GameplayEffect effect, string reason)
    {
        if (GASLog.IsLog)
        {
            GASLog.Info($"<color=#fff200>ApplyEffectSpec</color>  [{effect.GameplayEffectName}]  【Source】= {GASLog.NameOf(source)}   【Target】={GASLog.NameOf(owner)}"
                + $"  <color=#FF0000>【失败】</color>{reason}");
        }

        return null;
    }

    private void LogApplied(AbilitySystemComponent source, GameplayEffectSpec spec, string gap, string stackText = "", string stacking = "")
    {
        if (!GASLog.IsLog)
            return;
        GASLog.Info($"<color=#fff200>ApplyEffectSpec</color>  [{spec.GameplayEffect.GameplayEffectName}]  【Source】= {GASLog.NameOf(source)}   【Target】={GASLog.NameOf(owner)}"
            + $"{gap}【{spec.DurationPolicy}】" + string.Format(stackText, spec.Stacking.stackingCodeName, stacking));
    }
}
