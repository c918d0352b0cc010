namespace Tovin.NuvoAudio.Runtime;

/// <summary>An effect request in force, ordered by intensity.</summary>
internal interface ITweakingWaitable : IComparable<ITweakingWaitable>
{
    Effect Effect { get; }

    bool IsFinished();

    /// <summary>Null for a request without an automatic end.</summary>
    Wait? GetYieldInstruction();
}

/// <summary>A request without an automatic end.</summary>
/// <param name="Sequence">Rises with every request.</param>
internal sealed record TweakingWaitableBase(Effect Effect, long Sequence) : ITweakingWaitable
{
    public bool IsFinished() => false;

    public Wait? GetYieldInstruction() => null;

    public int CompareTo(ITweakingWaitable? other) => other == null ? 1 : Effect.CompareTo(other.Effect);
}

/// <summary>Adds an automatic end to a request.</summary>
internal abstract class TweakingWaitableDecorator : ITweakingWaitable
{
    public ITweakingWaitable Base { get; private set; } = null!;

    public Effect Effect => Base.Effect;

    public void AttachTo(ITweakingWaitable waitable) => Base = waitable;

    public abstract bool IsFinished();

    public abstract Wait GetYieldInstruction();

    public int CompareTo(ITweakingWaitable? other) => Base.CompareTo(other);
}

internal sealed class TweakAndWaitSeconds(float seconds) : TweakingWaitableDecorator
{
    private Wait? wait;

    public float EndTime { get; } = Time.Now + seconds;

    public override bool IsFinished() => Time.Now >= EndTime;

    public override Wait GetYieldInstruction() => wait ??= Wait.Until(IsFinished);
}

internal sealed class TweakAndWaitUntil(Func<bool> condition, bool invertCondition) : TweakingWaitableDecorator
{
    private Wait? wait;

    public override bool IsFinished()
    {
        try
        {
            return condition() ^ invertCondition;
        }
        catch (Exception e)
        {
            // Otherwise a broken condition would leave the effect on for good.
            Log.Exception(e);
            return true;
        }
    }

    public override Wait GetYieldInstruction() => wait ??= Wait.Until(IsFinished);
}
