namespace Engine.Audio;

/// <summary>What comes out of the speakers.</summary>
public static class AudioOutput
{
    /// <summary>Samples a second.</summary>
    public static int SampleRate => 48000;

    /// <summary>The time of the sound in seconds. It never goes back.</summary>
    public static double Clock => Application.Time.Real;
}
