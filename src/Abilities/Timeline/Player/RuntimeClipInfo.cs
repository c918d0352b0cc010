using GAS.General;

namespace GAS.Runtime;

/// <summary>The runtime state of one clip in one timeline player.</summary>
public abstract class RuntimeClipInfo
{
    public int endFrame;
    public int startFrame;

    /// <summary>True for visual effects and sounds.</summary>
    internal virtual bool IsCue => false;

    internal virtual void Begin(ITimelinePlayback playback, float speed) { }

    /// <summary>Called for every frame of the clip, including the first and the last.</summary>
    internal virtual void Tick(int frame) { }

    internal virtual void End() { }

    /// <summary>Called when playback is interrupted. The frame may be before, within or after the clip.</summary>
    internal virtual void Interrupt(int frame) => End();

    /// <summary>Called when the ability is removed from its owner.</summary>
    internal virtual void Discard() { }

    /// <summary>Applies an effect that lasts until the clip removes it. Returns null if the target rejects it.</summary>
    private protected static GameplayEffectSpec? ApplyUntilRemoved(AbilitySystemComponent source, GameplayEffect effect, AbilitySystemComponent target)
    {
        GameplayEffectSpec spec = effect.CreateSpec();
        GameplayEffectSpec? applied;
        try
        {
            applied = source.ApplyGameplayEffectTo(spec, target);
        }
        catch (Exception e)
        {
            // An attribute that can't be computed throws after the effect was added; the clip must still remove the effect when it ends.
            Log.Exception(e);
            applied = spec.IsAdded ? spec : null;
        }

        // The end of the clip removes the effect, whatever its own duration is.
        applied?.SetDurationPolicy(EffectsDurationPolicy.Infinite);
        return applied;
    }
}

/// <summary>The view of the timeline player that clips get.</summary>
internal interface ITimelinePlayback
{
    AbilitySystemComponent Owner { get; }

    /// <summary>False once a callback has stopped or restarted playback during this tick. The clip must then undo what it has just applied.</summary>
    bool IsStillPlaying { get; }

    /// <summary>Returns those of the catcher's targets that are switched on. Dispose the list.</summary>
    ScratchCopy<EntityLife> SelectTargets(TargetCatcherBase catcher);
}
