namespace GAS.Runtime;

/// <summary>Counts the periods of a lasting effect, and its end.</summary>
public class GameplayEffectPeriodTicker(GameplayEffectSpec spec)
{
    // A little more than the time that is left, so that the last period still ends within the duration.
    private const double LastPeriodMargin = 0.0001;

    private double periodRemaining = spec.GameplayEffect.Period;

    public float Period => spec.GameplayEffect.Period;

    internal double PeriodRemaining => periodRemaining;

    public void Tick()
    {
        spec.TriggerOnTick();
        UpdatePeriod();
        if (spec.IsActive && spec.DurationPolicy == EffectsDurationPolicy.Duration && spec.DurationRemaining <= 0)
            spec.Expire();
    }

    public void ResetPeriod() => periodRemaining = Period;

    private void UpdatePeriod()
    {
        if (Period <= 0 || spec.IsStarting)
            return;
        double step = (double)Time.Delta * GameplayAbilitySystem.GAS.Speed;
        if (spec.DurationPolicy == EffectsDurationPolicy.Duration && spec.Excess >= 0)
            step += LastPeriodMargin - spec.Excess;
        periodRemaining -= step;
        // An execution may end the effect, for instance with its owner's life.
        while (periodRemaining < 0 && spec.IsActive)
        {
            periodRemaining += Period;
            spec.PeriodExecution?.TriggerOnExecute();
        }
    }
}
