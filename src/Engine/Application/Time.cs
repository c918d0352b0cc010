namespace Engine.Application;

/// <summary>The clocks. All but <see cref="Real"/> and <see cref="UtcNow"/> stand still within a frame.</summary>
public static class Time
{
    /// <summary>Game seconds since the last frame.</summary>
    public static float Delta => Clocks.Latest.Delta;
    /// <summary>Seconds since the last frame, whatever the scale.</summary>
    public static float UnscaledDelta => Clocks.Latest.UnscaledDelta;
    /// <summary>Game seconds since the start.</summary>
    public static float Now => (float)Clocks.Latest.Now;
    /// <summary>Seconds since the start, whatever the scale.</summary>
    public static float UnscaledNow => (float)Clocks.Latest.UnscaledNow;
    /// <summary>Seconds since the start at this very moment.</summary>
    public static float Real => (float)Clocks.Latest.Real;
    /// <summary>The number of the frame, from 1.</summary>
    public static int Frame => Clocks.Latest.Frame;
    /// <summary>The wall clock.</summary>
    public static DateTime UtcNow => Clocks.Latest.UtcNow;

    /// <summary>How fast game time runs: 1 as real time, 0 not at all.</summary>
    public static float Scale
    {
        get => Clocks.Latest.Scale;
        set => Module<Clocks>.Current.Scale = value;
    }
}
