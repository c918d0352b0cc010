namespace GAS.Runtime;

/// <summary>A running cooldown, in seconds: what is left of it (-1: it has no end), and its whole length.</summary>
public struct CooldownTimer
{
    public float TimeRemaining;
    public float Duration;
}
