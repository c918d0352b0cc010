namespace GAS.Runtime;

/// <summary>Runs the periodic executions of a non-instant effect and expires the effect when its time is up.</summary>
public class GameplayEffectPeriodTicker(GameplayEffectSpec spec)
{
    // Added to the final step, so that a period that ends exactly with the duration still fires.
    private const double LastPeriodMargin = 0.0001;

    private double periodRemaining = spec.GameplayEffect.Period;

    public float Period => spec.GameplayEffect.Period;

    internal double PeriodRemaining => periodRemaining;

    public void Tick()
    {
        spec.TriggerOnTick();
        UpdatePeriod();
        if (spec.IsActive && spec.DurationPolicy == EffectsDurationPolicy.Duration && spec.DurationRemaining <= 0)
            Callbacks.Run(static spec => spec.Expire(), spec);
    }

    public void ResetPeriod() => periodRemaining = Period;

    private void UpdatePeriod()
    {
        if (Period <= 0 || spec.IsStarting && !spec.IsRenewed)
            return;
        double step = GameplayAbilitySystem.GAS.ScaledDelta;
        if (spec.DurationPolicy == EffectsDurationPolicy.Duration && spec.Overrun >= 0)
            step += LastPeriodMargin - spec.Overrun;
        periodRemaining -= step;
        // An execution may end the effect, for example by killing its owner.
        while (periodRemaining < 0 && spec.IsActive)
        {
            periodRemaining += Period;
            if (spec.PeriodExecution != null)
                Callbacks.Run(static execution => execution.TriggerOnExecute(), spec.PeriodExecution);
        }
    }
}
