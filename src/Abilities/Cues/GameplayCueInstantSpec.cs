namespace GAS.Runtime;

/// <summary>An instant cue at work for one owner.</summary>
public abstract class GameplayCueInstantSpec(GameplayCueInstant cue, GameplayCueParameters parameters) : GameplayCueSpec(cue, parameters)
{
    public abstract void Trigger();
}

/// <summary>The spec of cues of one class.</summary>
public abstract class GameplayCueInstantSpec<T>(T cue, GameplayCueParameters parameters) : GameplayCueInstantSpec(cue, parameters) where T : GameplayCueInstant
{
    public readonly T cue = cue;
}
