namespace GAS.Runtime;

/// <summary>A lasting cue at work for one owner, from <see cref="OnAdd"/> to <see cref="OnRemove"/>. Timelines use it again.</summary>
public abstract class GameplayCueDurationalSpec(GameplayCueDurational cue, GameplayCueParameters parameters) : GameplayCueSpec(cue, parameters)
{
    public abstract void SetSpeed(float speed);

    public abstract void OnAdd();

    public abstract void OnRemove();

    public abstract void OnGameplayEffectActivate();

    public abstract void OnGameplayEffectDeactivate();

    public abstract void OnTick();
}

/// <summary>The spec of cues of one class.</summary>
public abstract class GameplayCueDurationalSpec<T>(T cue, GameplayCueParameters parameters) : GameplayCueDurationalSpec(cue, parameters) where T : GameplayCueDurational
{
    public readonly T cue = cue;
}
