namespace GAS.Runtime;

/// <summary>An effect for some time that the game puts together in code.</summary>
public class DurationalGameplayEffectData(string name, float period, float duration) : InfiniteGameplayEffectData(name, period)
{
    public float Duration { get; } = duration;

    public override EffectsDurationPolicy GetDurationPolicy() => EffectsDurationPolicy.Duration;
    public override float GetDuration() => Duration;
}
