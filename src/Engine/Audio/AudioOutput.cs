using Engine.Application;

namespace Engine.Audio;

/// <summary>The sample rate and the clock of the audio output.</summary>
public static class AudioOutput
{
    /// <summary>The output sample rate in Hz.</summary>
    public static int SampleRate => SoundRenderer.SampleRate;

    /// <summary>The seconds of audio rendered so far. Scheduled starts and ends refer to this clock.</summary>
    public static double Clock => (double)Module<AudioState>.Current.Renderer.Clock / SoundRenderer.SampleRate;
}
