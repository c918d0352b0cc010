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
        GameplayEffect? effect = GameplayEffectCache.GetOrCreate(clipEvent.gameplayEffectAsset);
        using ScratchCopy<AbilitySystemComponent?> targets = playback.SelectTargets(catcher);
        foreach (AbilitySystemComponent? target in targets)
        {
            if (playback.IsAt(startFrame) && ApplyUntilRemoved(playback.Owner, effect, target!) is { } spec)
                appliedSpecs[target!] = spec;
        }

        if (!playback.IsAt(startFrame))
            End();
    }

    internal override void End()
    {
        if (appliedSpecs.Count == 0)
            return;
        using var ended = new ScratchCopy<GameplayEffectSpec>(appliedSpecs.Values);
        appliedSpecs.Clear();
        foreach (GameplayEffectSpec spec in ended)
            Callbacks.Run(static spec => spec.RemoveSelf(), spec);
    }
}
