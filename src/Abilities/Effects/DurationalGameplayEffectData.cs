namespace GAS.Runtime;

/// <summary>Defines an effect with a fixed duration in code instead of in an asset.</summary>
public class DurationalGameplayEffectData(string name, float period, float duration) : InfiniteGameplayEffectData(name, period)
{
    public float Duration { get; } = duration;

    public override EffectsDurationPolicy GetDurationPolicy() => EffectsDurationPolicy.Duration;
    public override float GetDuration() => Duration;
}
