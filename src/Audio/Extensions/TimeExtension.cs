namespace Tovin.Extension;

/// <summary>Times in whole milliseconds, truncated.</summary>
public static class TimeExtension
{
    public const int SecondInMilliseconds = 1000;

    public static int RealTimeSinceStartupAsMilliseconds => SecToMs(Time.Real);

    public static int UnscaledCurrentFrameBeganTime => SecToMs(Time.UnscaledNow);

    public static int SecToMs(float seconds) => (int)(seconds * SecondInMilliseconds);

    public static int SecToMs(double seconds) => (int)(seconds * SecondInMilliseconds);
}
