namespace Tovin.NuvoAudio.Runtime;

/// <summary>A start that the source makes on the audio clock, while the player counts down to it in frame time.</summary>
internal struct ScheduledStart
{
    private double dspTime;

    public bool IsSet { get; private init; }

    /// <summary>The seconds left of the countdown.</summary>
    public double Remaining { get; private set; }

    /// <summary>The countdown is still running.</summary>
    public readonly bool IsPending => Remaining > 0;

    public readonly bool HasSourceStarted => AudioOutput.Clock > dspTime;

    public static ScheduledStart Play(AudioEmitter source, double dspTime)
    {
        source.PlayAt(dspTime);
        return new ScheduledStart { IsSet = true, dspTime = dspTime, Remaining = dspTime - AudioOutput.Clock };
    }

    public void CountDown() => Remaining -= Utility.GetDeltaTime();

    public void Move(AudioEmitter source, double newDspTime)
    {
        Remaining += newDspTime - dspTime;
        // A source that has started stays started, and is rewound when the countdown ends.
        if (!HasSourceStarted)
            dspTime = newDspTime;
        source.MoveStart(newDspTime);
    }
}
