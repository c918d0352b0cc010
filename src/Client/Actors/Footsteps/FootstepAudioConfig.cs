using Engine.Application;
using Engine.Audio;
using Engine.Scene;

namespace Footsteps;

/// <summary>The sound of one surface: a choice of clips, or a named sound event.</summary>
[Stored]
public class FootstepAudioConfig
{
    public AudioType audioType;
    public SoundClip?[]? audioClips;
    public string eventName = "";
    public float volume = 1;
    public float pitchVariation = 0.1f;

    public enum AudioType
    {
        StageAudio = 0,
        SoundEvent = 1,
    }

    /// <summary>Null for a sound event or without clips.</summary>
    public SoundClip? GetRandomClip() => audioType == AudioType.StageAudio && audioClips is [_, ..] ? audioClips[App.Random.Next(audioClips.Length)] : null;
}
