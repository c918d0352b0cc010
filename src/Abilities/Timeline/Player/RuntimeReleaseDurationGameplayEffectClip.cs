using GAS.General;

namespace GAS.Runtime;

/// <summary>Keeps an effect on the selected targets for the length of a clip, regardless of the effect's own duration.</summary>
public class RuntimeReleaseDurationGameplayEffectClip : RuntimeClipInfo
{
    public ReleaseDurationGameplayEffectClipEvent clipEvent = null!;

    /// <summary>The applied effect per target. If a target is selected twice, only the last spec is stored and the first is never removed.</summary>
    public readonly Dictionary<AbilitySystemComponent, GameplayEffectSpec> appliedSpecs = [];

    internal override void Begin(ITimelinePlayback playback, float speed)
    {
        if (clipEvent.TargetCatcher is not { } catcher)
            return;
        appliedSpecs.Clear();
        List<AbilitySystemComponent?> targets = playback.SelectTargets(catcher);
        GameplayEffect? effect = GameplayEffectCache.GetOrCreate(clipEvent.gameplayEffectAsset);
        for (int i = 0; i < targets.Count && playback.IsStillPlaying; i++)
        {
            AbilitySystemComponent? target = targets[i];
            if (effect == null || target == null || target.IsDisabled || ApplyUntilRemoved(playback.Owner, effect, target) is not { } spec)
                continue;
            appliedSpecs[target] = spec;
        }

        targets.Clear();
        if (!playback.IsStillPlaying)
            End();
    }

    internal override void End()
    {
        if (appliedSpecs.Count == 0)
            return;
        using var ended = new ScratchCopy<GameplayEffectSpec>(appliedSpecs.Values);
        appliedSpecs.Clear();
        foreach (GameplayEffectSpec spec in ended)
            Guarded.Run(spec, static spec => spec.RemoveSelf());
    }
}
