namespace Tovin.NuvoAudio;

/// <summary>Operations on a sound id. They fail with <see cref="NuvoAudioException"/> before the audio manager has started.</summary>
public static class SoundIDExtension
{
    /// <inheritdoc cref="NuvoAudio.Play(SoundID, IPlayableValidator)"/>
    public static Task<IAudioPlayer> Play(this SoundID id, IPlayableValidator? playableValidator = null) => NuvoAudio.Play(id, playableValidator);

    /// <inheritdoc cref="NuvoAudio.Play(SoundID, float, IPlayableValidator)"/>
    public static Task<IAudioPlayer> Play(this SoundID id, float fadeIn, IPlayableValidator? playableValidator = null) =>
        NuvoAudio.Play(id, fadeIn, playableValidator);

    /// <inheritdoc cref="NuvoAudio.Play(SoundID, Vector3, IPlayableValidator)"/>
    public static Task<IAudioPlayer> Play(this SoundID id, Vector3 position, IPlayableValidator? playableValidator = null) =>
        NuvoAudio.Play(id, position, playableValidator);

    /// <inheritdoc cref="NuvoAudio.Play(SoundID, Vector3, IPlayableValidator)"/>
    public static Task<IAudioPlayer> Play(this SoundID id, Vector3 position, float fadeIn, IPlayableValidator? playableValidator = null) =>
        NuvoAudio.Play(id, position, fadeIn, playableValidator);

    /// <inheritdoc cref="NuvoAudio.Play(SoundID, Transform, IPlayableValidator)"/>
    public static Task<IAudioPlayer> Play(this SoundID id, Transform? followTarget, IPlayableValidator? playableValidator = null) =>
        NuvoAudio.Play(id, followTarget, playableValidator);

    /// <inheritdoc cref="NuvoAudio.Play(SoundID, Transform, IPlayableValidator)"/>
    public static Task<IAudioPlayer> Play(this SoundID id, Transform? followTarget, float fadeIn, IPlayableValidator? playableValidator = null) =>
        NuvoAudio.Play(id, followTarget, fadeIn, playableValidator);

    /// <summary><see cref="NuvoAudioType.None"/> while the sound is not loaded.</summary>
    public static NuvoAudioType ToAudioType(this SoundID id) => Utility.GetAudioType(id);

    /// <summary>The display name; empty, with an error in the log, while the sound is not loaded.</summary>
    public static string ToName(this SoundID id) => SoundManager.Instance.GetNameByID(id);

    /// <summary>True while the sound's bank is loaded. It says nothing about whether the registry knows the id.</summary>
    public static bool IsValid(this SoundID id) => !id.IsEmpty && SoundManager.Instance.IsIdInBank(id);

    /// <summary>Picks a clip as a play would, advancing a sequence or shuffle. The clip belongs to the bank; null while that is not loaded.</summary>
    public static SoundClip? GetAudioClip(this SoundID id) => SoundManager.Instance.GetAudioClip(id);

    /// <inheritdoc cref="GetAudioClip(SoundID)"/>
    public static SoundClip? GetAudioClip(this SoundID id, int velocity) => SoundManager.Instance.GetAudioClip(id, velocity);

    /// <inheritdoc cref="GetAudioClip(SoundID)"/>
    /// <exception cref="IndexOutOfRangeException">The chained sound has no clip for the stage.</exception>
    public static SoundClip? GetAudioClip(this SoundID id, PlaybackStage chainedModeStage) => SoundManager.Instance.GetAudioClip(id, chainedModeStage);

    public static bool HasAnyPlayingInstances(this SoundID id) => NuvoAudio.HasAnyPlayingInstances(id);
}
