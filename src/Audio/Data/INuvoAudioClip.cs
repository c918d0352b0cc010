namespace Tovin.NuvoAudio.Data;

/// <summary>One clip entry of a sound. Times are in seconds.</summary>
public interface INuvoAudioClip
{
    float Volume { get; }

    float Delay { get; }

    /// <summary>How much is trimmed off the start.</summary>
    float StartPosition { get; }

    /// <summary>How much is trimmed off the end.</summary>
    float EndPosition { get; }

    float FadeIn { get; }

    float FadeOut { get; }

    SoundClip? GetAudioClip();

    /// <summary>True when the audio clip is assigned and loaded.</summary>
    bool IsValid();
}
