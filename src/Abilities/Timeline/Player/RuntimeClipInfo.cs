namespace GAS.Runtime;

/// <summary>A clip on the timeline of one player, and what it holds while it runs.</summary>
public abstract class RuntimeClipInfo
{
    public int endFrame;
    public int startFrame;

    internal virtual void Begin(ITimelinePlay play, float speed) { }

    /// <summary>At each of its frames, the first and the last included.</summary>
    internal virtual void Tick(int frame) { }

    internal virtual void End() { }

    /// <summary>The play is broken off at this frame, which may lie before, in or after the clip.</summary>
    internal virtual void BreakOff(int frame) => End();
}

/// <summary>What a clip needs of its player.</summary>
internal interface ITimelinePlay
{
    AbilitySystemComponent Owner { get; }

    /// <summary>Whether the play still runs to which the ticked frame belongs. Else nothing more may be left behind.</summary>
    bool GoesOn { get; }

    /// <summary>The targets for this catcher; valid until the next selection.</summary>
    List<AbilitySystemComponent?> SelectTargets(TargetCatcherBase catcher);
}
