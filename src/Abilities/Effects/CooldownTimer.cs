namespace GAS.Runtime;

/// <summary>A cooldown's remaining and total time in seconds. The remaining time is -1 for an infinite cooldown.</summary>
public struct CooldownTimer
{
    public float TimeRemaining;
    public float Duration;
}
