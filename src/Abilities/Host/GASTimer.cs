namespace GAS.General;

/// <summary>The clock of the ability system: milliseconds without the pauses, and 30 frames a second.</summary>
public static class GASTimer
{
    private static int deltaTime;
    private static long pauseTimestamp;

    static GASTimer() => App.Ended += static () =>
    {
        deltaTime = CurrentFrameCount = 0;
        pauseTimestamp = StartTimestamp = 0;
    };

    public static int FrameRate => 30;

    /// <summary>As of the last frame of the ability system.</summary>
    public static int CurrentFrameCount { get; private set; }

    /// <summary>When the ability system began.</summary>
    public static long StartTimestamp { get; private set; }

    /// <summary>Milliseconds since 1970, less all pauses.</summary>
    public static long Timestamp() => (Time.UtcNow - DateTime.UnixEpoch).Ticks / TimeSpan.TicksPerMillisecond + deltaTime;

    public static long TimestampSeconds() => Timestamp() / 1000;

    public static void UpdateCurrentFrameCount()
    {
        float elapsed = Timestamp() - StartTimestamp;
        CurrentFrameCount = (int)MathF.Floor(elapsed / 1000f * FrameRate);
    }

    public static void InitStartTimestamp() => StartTimestamp = Timestamp();

    public static void Pause() => pauseTimestamp = Timestamp();

    /// <summary>The clock goes on from where it stood at the pause.</summary>
    public static void Unpause() => deltaTime += (int)(pauseTimestamp - Timestamp());
}
