using Engine.Application;

namespace Engine.Audio;

/// <summary>What comes out of the speakers.</summary>
public static class AudioOutput
{
    /// <summary>Samples a second.</summary>
    public static int SampleRate => SoundRenderer.SampleRate;

    /// <summary>The time of the sound in seconds: it counts the samples that were made.</summary>
    public static double Clock => (double)Module<AudioState>.Current.Renderer.Clock / SoundRenderer.SampleRate;
}
