namespace Engine.Application;

/// <summary>Frame timing and clocks. All values except <see cref="Real"/> and <see cref="UtcNow"/> are constant within a frame.</summary>
public static class Time
{
    /// <summary>
    /// Seconds since the previous frame, multiplied by <see cref="Scale"/>. After a pause of the whole process, such as a computer's sleep, the game goes on
    /// where it was: a window counts at most a third of a second.
    /// </summary>
    public static float Delta => Clocks.Latest.Delta;
    /// <summary>Seconds since the previous frame, ignoring <see cref="Scale"/>.</summary>
    public static float UnscaledDelta => Clocks.Latest.UnscaledDelta;
    /// <summary>Scaled game seconds from startup to the start of this frame.</summary>
    public static float Now => (float)Clocks.Latest.Now;
    /// <summary>Seconds from startup to the start of this frame, ignoring <see cref="Scale"/>.</summary>
    public static float UnscaledNow => (float)Clocks.Latest.UnscaledNow;
    /// <summary>Real seconds since startup; keeps advancing during a frame.</summary>
    public static float Real => (float)Clocks.Latest.Real;
    /// <summary>The current frame number; the first frame is 1.</summary>
    public static int Frame => Clocks.Latest.Frame;
    /// <summary>The wall-clock time. Prefer it to <see cref="DateTime.UtcNow"/>, because tests can set it.</summary>
    public static DateTime UtcNow => Clocks.Latest.UtcNow;

    /// <summary>The speed of game time: 1 is real time, 0 pauses. A negative or non-finite value throws.</summary>
    public static float Scale
    {
        get => Clocks.Latest.Scale;
        set => Module<Clocks>.Current.Scale = value;
    }
}
