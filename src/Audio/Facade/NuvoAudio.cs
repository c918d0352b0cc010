namespace Tovin.NuvoAudio;

/// <summary>
/// Plays and controls sounds by id. Await <see cref="SoundManagerLoader.Init"/> first: until then calls throw <see cref="NuvoAudioException"/>
/// (the awaitable ones through their task). Main thread only. Fades are in seconds; volumes are linear gains up to 10.
/// </summary>
public static class NuvoAudio
{
    private const float ClipFade = FadeData.UseClipSetting;

    /// <summary>Raised with the handle of the new background music, or with null when the music has ended.</summary>
    public static event Action<IAudioPlayer?>? OnBGMChanged
    {
        add => MusicPlayer.OnBGMChanged += value;
        remove => MusicPlayer.OnBGMChanged -= value;
    }

    /// <summary>
    /// Plays a sound without a position, loading its bank first if needed; with the bank loaded the task is complete on return.
    /// The sound starts late in the frame, so calls chained on the handle apply from its first sample.
    /// </summary>
    /// <param name="playableValidator">Decides instead of the sound's playback group whether it may play.</param>
    /// <returns>Never null: a play that fails or is refused gives a handle that does nothing. The handle needs no releasing.</returns>
    public static Task<IAudioPlayer> Play(SoundID id, IPlayableValidator? playableValidator = null) => Play(id, ClipFade, playableValidator);

    /// <summary>Plays a sound without a position, with a fade-in that replaces the clip's own.</summary>
    /// <inheritdoc cref="Play(SoundID, IPlayableValidator)"/>
    public static Task<IAudioPlayer> Play(SoundID id, float fadeIn, IPlayableValidator? playableValidator = null) =>
        SoundManager.Current?.Play(id, fadeIn, playableValidator) ?? NotInitialized<IAudioPlayer>();

    /// <summary>Plays a sound at a world position. The listener is the main camera.</summary>
    /// <inheritdoc cref="Play(SoundID, IPlayableValidator)"/>
    public static Task<IAudioPlayer> Play(SoundID id, Vector3 position, IPlayableValidator? playableValidator = null) =>
        Play(id, position, ClipFade, playableValidator);

    /// <inheritdoc cref="Play(SoundID, Vector3, IPlayableValidator)"/>
    public static Task<IAudioPlayer> Play(SoundID id, Vector3 position, float fadeIn, IPlayableValidator? playableValidator = null) =>
        SoundManager.Current?.Play(id, position, fadeIn, playableValidator) ?? NotInitialized<IAudioPlayer>();

    /// <summary>Plays a sound that follows an object. When that is destroyed or returned to its pool, the sound plays on where it last was.</summary>
    /// <inheritdoc cref="Play(SoundID, IPlayableValidator)"/>
    public static Task<IAudioPlayer> Play(SoundID id, Transform? followTarget, IPlayableValidator? playableValidator = null) =>
        Play(id, followTarget, ClipFade, playableValidator);

    /// <inheritdoc cref="Play(SoundID, Transform, IPlayableValidator)"/>
    public static Task<IAudioPlayer> Play(SoundID id, Transform? followTarget, float fadeIn, IPlayableValidator? playableValidator = null) =>
        SoundManager.Current?.Play(id, followTarget, fadeIn, playableValidator) ?? NotInitialized<IAudioPlayer>();

    /// <summary>Stops the active plays of these types, by default with each clip's own fade-out.</summary>
    public static void Stop(NuvoAudioType audioType, float fadeOut = ClipFade) => SoundManager.Instance.Stop(audioType, fadeOut);

    /// <summary>Stops the active plays of a sound. A play that still waits for its bank is not affected.</summary>
    public static void Stop(SoundID id, float fadeOut = ClipFade) => SoundManager.Instance.Stop(id, fadeOut);

    public static void Pause(SoundID id, float fadeOut = ClipFade) => SoundManager.Instance.Pause(id, fadeOut, isPause: true);

    public static void Pause(NuvoAudioType audioType, float fadeOut = ClipFade) => SoundManager.Instance.Pause(audioType, fadeOut, isPause: true);

    public static void UnPause(SoundID id, float fadeIn = ClipFade) => SoundManager.Instance.Pause(id, fadeIn, isPause: false);

    public static void UnPause(NuvoAudioType audioType, float fadeIn = ClipFade) => SoundManager.Instance.Pause(audioType, fadeIn, isPause: false);

    /// <summary>Sets the master volume.</summary>
    public static void SetVolume(float vol, float fadeTime = 0) => SetVolume(NuvoAudioType.All, vol, fadeTime);

    /// <summary>Sets the volume of these types for current and later plays. <see cref="NuvoAudioType.All"/> sets the master volume instead.</summary>
    public static void SetVolume(NuvoAudioType audioType, float vol, float fadeTime = 0) => SoundManager.Instance.SetVolume(vol, audioType, fadeTime);

    /// <summary>Sets the volume of the plays of a sound that are active now.</summary>
    public static void SetVolume(SoundID id, float vol, float fadeTime = 0) => SoundManager.Instance.SetVolume(id, vol, fadeTime);

    /// <summary>Sets the pitch of the plays of a sound that are active now.</summary>
    public static void SetPitch(SoundID id, float pitch, float fadeTime = 0) => SoundManager.Instance.SetPitch(id, pitch, fadeTime);

    /// <summary>Sets the pitch of all types for current and later plays.</summary>
    public static void SetPitch(float pitch, float fadeTime = 0) => SetPitch(NuvoAudioType.All, pitch, fadeTime);

    /// <inheritdoc cref="SetPitch(NuvoAudioType, float, float)"/>
    public static void SetPitch(float pitch, NuvoAudioType audioType, float fadeTime = 0) => SetPitch(audioType, pitch, fadeTime);

    /// <summary>Sets the pitch of these types for current and later plays.</summary>
    public static void SetPitch(NuvoAudioType audioType, float pitch, float fadeTime = 0) => SoundManager.Instance.SetPitch(pitch, audioType, fadeTime);

    /// <summary>Applies a mixer effect to these types. It stays until it is reset, unless an end is attached to the result right away.</summary>
    public static IAutoResetWaitable SetEffect(Effect effect, NuvoAudioType audioType = NuvoAudioType.All) =>
        SoundManager.Instance.SetEffect(audioType, effect);

    /// <summary>Makes the next play of a sequence start at its first clip.</summary>
    public static void ResetSequence(SoundID id) => SequenceClipStrategy.Reset(id);

    public static void ResetSequence() => SequenceClipStrategy.ResetAll();

    /// <summary>Starts a new shuffle cycle.</summary>
    public static void ResetShuffle(SoundID id) => SoundManager.Instance.ResetShuffleInUseState(id);

    public static void ResetShuffle() => SoundManager.Instance.ResetShuffleInUseState();

    /// <summary>Finds the bank that the registry lists the sound in.</summary>
    public static bool TryGetAudioAssetKey(SoundID id, [NotNullWhen(true)] out string? assetKey) =>
        SoundManager.Instance.TryGetAudioAssetKey(id, out assetKey);

    /// <summary>The registry's own array, which must not be modified; empty for an unknown bank.</summary>
    public static string[] GetSoundIDsInAsset(string assetKey) => SoundManager.Instance.GetSoundIDsInAsset(assetKey);

    /// <summary>False while the bank is still loading. The key is case-sensitive, as written in the registry.</summary>
    public static bool IsAudioAssetLoaded(string assetKey) => SoundManager.Instance.IsAudioAssetLoaded(assetKey);

    /// <summary>Loads a sound's bank ahead of time. The result is false, with the reason in the log, when the sound is still missing afterwards.</summary>
    public static Task<bool> LoadAudioAsset(SoundID soundId) => SoundManager.Current?.LoadAudioAssetManually(soundId) ?? NotInitialized<bool>();

    /// <summary>Paused plays and plays that have not started yet do not count.</summary>
    public static bool HasAnyPlayingInstances(SoundID id) => SoundManager.Instance.HasAnyPlayingInstances(id);

    /// <summary>False while the sound's bank is not loaded.</summary>
    public static bool TryGetEntityInfo(SoundID id, [NotNullWhen(true)] out IReadOnlyAudioEntity? entityInfo)
    {
        SoundManager.Instance.TryGetEntity(id, out IAudioEntity? entity, logError: false);
        entityInfo = entity as IReadOnlyAudioEntity;
        return entityInfo != null;
    }

    private static Task<T> NotInitialized<T>() => Task.FromException<T>(SoundManager.NotInitializedError());
}
