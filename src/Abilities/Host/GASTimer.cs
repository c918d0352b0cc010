namespace GAS.General;

/// <summary>The ability system's clock: wall-clock milliseconds minus paused time, and a frame count at 30 frames per second.</summary>
public static class GASTimer
{
    private static long deltaTime;
    private static long? pauseTimestamp;

    static GASTimer() => App.Ended += static () =>
    {
        deltaTime = 0;
        CurrentFrameCount = 0;
        pauseTimestamp = null;
        StartTimestamp = 0;
    };

    public static int FrameRate => 30;

    /// <summary>Frames since <see cref="StartTimestamp"/>, updated once per engine frame.</summary>
    public static int CurrentFrameCount { get; private set; }

    /// <summary>The <see cref="Timestamp"/> at which the ability system was created.</summary>
    public static long StartTimestamp { get; private set; }

    /// <summary>Unix time in milliseconds, minus all completed pauses.</summary>
    public static long Timestamp() => (Time.UtcNow - DateTime.UnixEpoch).Ticks / TimeSpan.TicksPerMillisecond + deltaTime;

    public static long TimestampSeconds() => Timestamp() / 1000;

    public static void UpdateCurrentFrameCount()
    {
        float elapsed = Timestamp() - StartTimestamp;
        CurrentFrameCount = (int)MathF.Floor(elapsed / 1000f * FrameRate);
    }

    public static void InitStartTimestamp() => StartTimestamp = Timestamp();

    public static void Pause() => pauseTimestamp = Timestamp();

    /// <summary>Resumes the clock from the value that it had when it was paused. Does nothing if it isn't paused.</summary>
    public static void Unpause()
    {
        if (pauseTimestamp is not { } paused)
            return;
        deltaTime += paused - Timestamp();
        pauseTimestamp = null;
    }
}
