namespace GAS.Runtime;

/// <summary>One owner's instance of an instant cue.</summary>
public abstract class GameplayCueInstantSpec(GameplayCueInstant cue, GameplayCueParameters parameters) : GameplayCueSpec(cue, parameters)
{
    public abstract void Trigger();
}

/// <summary>An instant cue spec with typed access to its cue.</summary>
public abstract class GameplayCueInstantSpec<T>(T cue, GameplayCueParameters parameters) : GameplayCueInstantSpec(cue, parameters) where T : GameplayCueInstant
{
    public readonly T cue = cue;
}
