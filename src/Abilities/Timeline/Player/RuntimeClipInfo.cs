using GAS.General;

namespace GAS.Runtime;

/// <summary>The runtime state of one clip in one timeline player.</summary>
public abstract class RuntimeClipInfo
{
    public int endFrame;
    public int startFrame;

    internal virtual void Begin(ITimelinePlayback playback, float speed) { }

    /// <summary>Called for every frame of the clip, including the first and the last.</summary>
    internal virtual void Tick(int frame) { }

    internal virtual void End() { }

    /// <summary>Called when playback is interrupted. The frame may be before, within or after the clip.</summary>
    internal virtual void Interrupt(int frame) => End();

    /// <summary>Applies an effect that lasts until the clip removes it. Returns null if the target rejects it.</summary>
    private protected static GameplayEffectSpec? ApplyUntilRemoved(AbilitySystemComponent source, GameplayEffect? effect, AbilitySystemComponent target)
    {
        GameplayEffectSpec? applied = source.ApplyGameplayEffectTo(effect, target);
        // The end of the clip removes the effect, whatever its own duration is.
        applied?.SetDurationPolicy(EffectsDurationPolicy.Infinite);
        return applied;
    }
}

/// <summary>The view of the timeline player that clips get.</summary>
internal interface ITimelinePlayback
{
    AbilitySystemComponent Owner { get; }

    /// <summary>False once a callback has stopped or restarted the timeline at this frame. The clip must then undo what it has just applied.</summary>
    bool IsAt(int frame);

    /// <summary>Returns those of the catcher's targets that are switched on. Dispose the list.</summary>
    ScratchCopy<AbilitySystemComponent?> SelectTargets(TargetCatcherBase catcher);
}
