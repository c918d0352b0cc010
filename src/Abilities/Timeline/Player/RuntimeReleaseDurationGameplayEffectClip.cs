using GAS.General;

namespace GAS.Runtime;

/// <summary>An effect that caught targets carry for the length of a clip, whatever its own duration.</summary>
public class RuntimeReleaseDurationGameplayEffectClip : RuntimeClipInfo
{
    public ReleaseDurationGameplayEffectClipEvent clipEvent = null!;

    /// <summary>By target; one that is caught twice keeps the first effect for good.</summary>
    public readonly Dictionary<AbilitySystemComponent, GameplayEffectSpec> appliedSpecs = [];

    internal override void Begin(ITimelinePlay play, float speed)
    {
        if (clipEvent.TargetCatcher is not { } catcher)
            return;
        appliedSpecs.Clear();
        List<AbilitySystemComponent?> targets = play.SelectTargets(catcher);
        GameplayEffect? effect = GameplayEffectCache.GetOrCreate(clipEvent.gameplayEffectAsset);
        for (int i = 0; i < targets.Count && play.GoesOn; i++)
        {
            AbilitySystemComponent? target = targets[i];
            if (target == null || target.IsDisabled || play.Owner.ApplyGameplayEffectTo(effect, target) is not { } spec)
                continue;
            spec.SetDurationPolicy(EffectsDurationPolicy.Infinite);
            appliedSpecs[target] = spec;
        }

        targets.Clear();
        if (!play.GoesOn)
            End();
    }

    internal override void End()
    {
        if (appliedSpecs.Count == 0)
            return;
        using var ended = new Walk<GameplayEffectSpec>(appliedSpecs.Values);
        appliedSpecs.Clear();
        foreach (GameplayEffectSpec spec in ended)
            spec.RemoveSelf();
    }
}
