using Engine.Application;

namespace Engine.Audio;

/// <summary>The sample rate and the clock of the audio output.</summary>
public static class AudioOutput
{
    /// <summary>The output sample rate in Hz.</summary>
    public static int SampleRate => SoundRenderer.SampleRate;

    /// <summary>The seconds of audio rendered so far. Scheduled starts and ends refer to this clock.</summary>
    public static double Clock => (double)Module<AudioState>.Current.Renderer.Clock / SoundRenderer.SampleRate;

    /// <summary>The value that <see cref="Clock"/> may reach before the next frame's changes take effect. Schedule earlier starts now.</summary>
    public static double NextFrameClock => Clock + Time.UnscaledDelta + (Module<AudioState>.Current.HasDevice ? AudioDevice.RequestSeconds : 0);
}
