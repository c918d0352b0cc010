namespace Tovin.NuvoAudio.Runtime;

/// <summary>What was set for a whole audio type; later plays of that type start with it.</summary>
public interface IAudioPlaybackPref
{
    float Volume { get; }

    float Pitch { get; }

    EffectType EffectType { get; }
}
