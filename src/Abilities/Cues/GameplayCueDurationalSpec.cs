namespace GAS.Runtime;

/// <summary>
/// One owner's instance of a durational cue, running from <see cref="OnAdd"/> to <see cref="OnRemove"/>. Timelines reuse the instance for
/// every playback.
/// </summary>
public abstract class GameplayCueDurationalSpec(GameplayCueDurational cue, GameplayCueParameters parameters) : GameplayCueSpec(cue, parameters)
{
    public abstract void SetSpeed(float speed);

    public abstract void OnAdd();

    public abstract void OnRemove();

    public abstract void OnGameplayEffectActivate();

    public abstract void OnGameplayEffectDeactivate();

    public abstract void OnTick();
}

/// <summary>A durational cue spec with typed access to its cue.</summary>
public abstract class GameplayCueDurationalSpec<T>(T cue, GameplayCueParameters parameters) : GameplayCueDurationalSpec(cue, parameters)
    where T : GameplayCueDurational
{
    public readonly T cue = cue;
}
