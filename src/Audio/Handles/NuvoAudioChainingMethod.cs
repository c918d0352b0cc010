namespace Tovin.NuvoAudio;

/// <summary>The commands of a handle. All accept a null handle, for which they do nothing and return null.</summary>
public static class NuvoAudioChainingMethod
{
    /// <summary>Stops the play with the clip's own fade-out. A chained sound goes on to its ending.</summary>
    public static void Stop(this IAudioStoppable? player) => player?.Stop();

    /// <inheritdoc cref="Stop(IAudioStoppable, float, Action)"/>
    public static void Stop(this IAudioStoppable? player, Action? onFinished) => player?.Stop(onFinished);

    /// <summary>Stops the play. A fade to a stop or pause that is already running goes on, unless the new one is 0.</summary>
    public static void Stop(this IAudioStoppable? player, float fadeOut) => player?.Stop(fadeOut);

    /// <summary>Stops the play and invokes the callback once when the fade is over, possibly within the call; never for an ended play.</summary>
    public static void Stop(this IAudioStoppable? player, float fadeOut, Action? onFinished) => player?.Stop(fadeOut, onFinished);

    /// <summary>Pauses with the clip's own fade-out. Does nothing before the sound has started.</summary>
    public static void Pause(this IAudioStoppable? player) => player?.Pause();

    public static void Pause(this IAudioStoppable? player, float fadeOut) => player?.Pause(fadeOut);

    /// <summary>Resumes a paused or muted play with the clip's own fade-in.</summary>
    public static void UnPause(this IAudioStoppable? player) => player?.UnPause();

    public static void UnPause(this IAudioStoppable? player, float fadeIn) => player?.UnPause(fadeIn);

    /// <summary>Sets the linear gain of this play, which multiplies with those of its clip and its type.</summary>
    [return: NotNullIfNotNull(nameof(player))]
    public static IAudioPlayer? SetVolume(this IAudioPlayer? player, float vol, float fadeTime = 0) => player?.SetVolume(vol, fadeTime);

    [return: NotNullIfNotNull(nameof(player))]
    public static IAudioPlayer? SetVolume(this IMusicPlayer? player, float vol, float fadeTime = 0) => player?.SetVolume(vol, fadeTime);

    [return: NotNullIfNotNull(nameof(player))]
    public static IAudioPlayer? SetVolume(this IPlayerEffect? player, float vol, float fadeTime = 0) => player?.SetVolume(vol, fadeTime);

    /// <summary>Sets the playback rate, from -3 to 3.</summary>
    [return: NotNullIfNotNull(nameof(player))]
    public static IAudioPlayer? SetPitch(this IAudioPlayer? player, float pitch, float fadeTime = 0) => player?.SetPitch(pitch, fadeTime);

    [return: NotNullIfNotNull(nameof(player))]
    public static IAudioPlayer? SetPitch(this IMusicPlayer? player, float pitch, float fadeTime = 0) => ((IAudioPlayer?)player)?.SetPitch(pitch, fadeTime);

    [return: NotNullIfNotNull(nameof(player))]
    public static IAudioPlayer? SetPitch(this IPlayerEffect? player, float pitch, float fadeTime = 0) => ((IAudioPlayer?)player)?.SetPitch(pitch, fadeTime);

    /// <summary>Starts the sound at a time of <see cref="AudioOutput.Clock"/>. No effect once it has started.</summary>
    [return: NotNullIfNotNull(nameof(player))]
    public static IAudioPlayer? SetScheduledStartTime(this IAudioPlayer? player, double dspTime) => player?.SetScheduledStartTime(dspTime);

    /// <summary>Ends the play at a time of <see cref="AudioOutput.Clock"/>, without a fade.</summary>
    [return: NotNullIfNotNull(nameof(player))]
    public static IAudioPlayer? SetScheduledEndTime(this IAudioPlayer? player, double dspTime) => player?.SetScheduledEndTime(dspTime);

    /// <summary>Schedules the start for that many seconds from now, replacing the clip's own delay.</summary>
    [return: NotNullIfNotNull(nameof(player))]
    public static IAudioPlayer? SetDelay(this IAudioPlayer? player, float time) => player?.SetDelay(time);

    /// <summary>Selects the clip of a sound in velocity mode. Call it in the frame of the play.</summary>
    [return: NotNullIfNotNull(nameof(player))]
    public static IAudioPlayer? SetVelocity(this IAudioPlayer? player, int velocity) => player?.SetVelocity(velocity);

    /// <summary>Makes the play replace the current background music when it starts. Call it in the frame of the play.</summary>
    [return: NotNullIfNotNull(nameof(player))]
    public static IMusicPlayer? AsBGM(this IAudioPlayer? player) => player?.AsBGM();

    [return: NotNullIfNotNull(nameof(player))]
    public static IMusicPlayer? AsBGM(this IPlayerEffect? player) => player?.AsBGM();

    /// <summary>Puts the play on a track that ducking does not reach. Call it in the frame of the play.</summary>
    [return: NotNullIfNotNull(nameof(player))]
    public static IPlayerEffect? AsDominator(this IAudioPlayer? player) => player?.AsDominator();

    [return: NotNullIfNotNull(nameof(player))]
    public static IPlayerEffect? AsDominator(this IMusicPlayer? player) => player?.AsDominator();

    /// <summary>Sets how the play replaces the current background music, by default with the clips' own fades. Call it in the frame of the play.</summary>
    [return: NotNullIfNotNull(nameof(player))]
    public static IAudioPlayer? SetTransition(this IMusicPlayer? player, Transition transition, float overrideFade = FadeData.UseClipSetting) =>
        player?.SetTransition(transition, StopMode.Stop, overrideFade);

    /// <inheritdoc cref="SetTransition(IMusicPlayer, Transition, float)"/>
    [return: NotNullIfNotNull(nameof(player))]
    public static IAudioPlayer? SetTransition(
        this IMusicPlayer? player, Transition transition, StopMode stopMode, float overrideFade = FadeData.UseClipSetting) =>
        player?.SetTransition(transition, stopMode, overrideFade);

    /// <summary>Invokes the callback on the audio thread with each block of interleaved samples and the channel count. It must not touch the scene.</summary>
    [return: NotNullIfNotNull(nameof(player))]
    public static IAudioPlayer? OnAudioFilterRead(this IAudioPlayer? player, Action<float[], int>? onAudioFilterRead) =>
        player?.OnAudioFilterRead(onAudioFilterRead);

    [return: NotNullIfNotNull(nameof(player))]
    public static IAudioPlayer? AddChorusEffect(this IAudioPlayer? player, Action<IAudioChorusFilterProxy>? onSet = null) =>
        player?.AddAudioEffect<ChorusFilter, IAudioChorusFilterProxy>(onSet);

    [return: NotNullIfNotNull(nameof(player))]
    public static IAudioPlayer? AddDistortionEffect(this IAudioPlayer? player, Action<IAudioDistortionFilterProxy>? onSet = null) =>
        player?.AddAudioEffect<DistortionFilter, IAudioDistortionFilterProxy>(onSet);

    [return: NotNullIfNotNull(nameof(player))]
    public static IAudioPlayer? AddEchoEffect(this IAudioPlayer? player, Action<IAudioEchoFilterProxy>? onSet = null) =>
        player?.AddAudioEffect<EchoFilter, IAudioEchoFilterProxy>(onSet);

    [return: NotNullIfNotNull(nameof(player))]
    public static IAudioPlayer? AddHighPassEffect(this IAudioPlayer? player, Action<IAudioHighPassFilterProxy>? onSet = null) =>
        player?.AddAudioEffect<HighPassFilter, IAudioHighPassFilterProxy>(onSet);

    [return: NotNullIfNotNull(nameof(player))]
    public static IAudioPlayer? AddLowPassEffect(this IAudioPlayer? player, Action<IAudioLowPassFilterProxy>? onSet = null) =>
        player?.AddAudioEffect<LowPassFilter, IAudioLowPassFilterProxy>(onSet);

    [return: NotNullIfNotNull(nameof(player))]
    public static IAudioPlayer? AddReverbEffect(this IAudioPlayer? player, Action<IAudioReverbFilterProxy>? onSet = null) =>
        player?.AddAudioEffect<ReverbFilter, IAudioReverbFilterProxy>(onSet);

    [return: NotNullIfNotNull(nameof(player))]
    public static IAudioPlayer? RemoveChorusEffect(this IAudioPlayer? player) => player?.RemoveAudioEffect<ChorusFilter>();

    [return: NotNullIfNotNull(nameof(player))]
    public static IAudioPlayer? RemoveDistortionEffect(this IAudioPlayer? player) => player?.RemoveAudioEffect<DistortionFilter>();

    [return: NotNullIfNotNull(nameof(player))]
    public static IAudioPlayer? RemoveEchoEffect(this IAudioPlayer? player) => player?.RemoveAudioEffect<EchoFilter>();

    [return: NotNullIfNotNull(nameof(player))]
    public static IAudioPlayer? RemoveHighPassEffect(this IAudioPlayer? player) => player?.RemoveAudioEffect<HighPassFilter>();

    [return: NotNullIfNotNull(nameof(player))]
    public static IAudioPlayer? RemoveLowPassEffect(this IAudioPlayer? player) => player?.RemoveAudioEffect<LowPassFilter>();

    [return: NotNullIfNotNull(nameof(player))]
    public static IAudioPlayer? RemoveReverbEffect(this IAudioPlayer? player) => player?.RemoveAudioEffect<ReverbFilter>();

    /// <summary>Lowers all other sounds to a linear gain, above 0 and at most 1, until this play ends. Of two duckings the louder one holds.</summary>
    [return: NotNullIfNotNull(nameof(player))]
    public static IPlayerEffect? QuietOthers(this IPlayerEffect? player, float othersVol, float fadeTime = NuvoAdvice.FadeTime_Quick) =>
        player?.QuietOthers(othersVol, fadeTime);

    [return: NotNullIfNotNull(nameof(player))]
    public static IPlayerEffect? QuietOthers(this IPlayerEffect? player, float othersVol, Fading fading) => player?.QuietOthers(othersVol, fading);

    /// <summary>Muffles all other sounds until this play ends.</summary>
    [return: NotNullIfNotNull(nameof(player))]
    public static IPlayerEffect? LowPassOthers(
        this IPlayerEffect? player, float freq = NuvoAdvice.LowPassFrequency, float fadeTime = NuvoAdvice.FadeTime_Quick) =>
        player?.LowPassOthers(freq, fadeTime);

    [return: NotNullIfNotNull(nameof(player))]
    public static IPlayerEffect? LowPassOthers(this IPlayerEffect? player, float freq, Fading fading) => player?.LowPassOthers(freq, fading);

    /// <summary>Thins out all other sounds until this play ends.</summary>
    [return: NotNullIfNotNull(nameof(player))]
    public static IPlayerEffect? HighPassOthers(
        this IPlayerEffect? player, float freq = NuvoAdvice.HighPassFrequency, float fadeTime = NuvoAdvice.FadeTime_Quick) =>
        player?.HighPassOthers(freq, fadeTime);

    [return: NotNullIfNotNull(nameof(player))]
    public static IPlayerEffect? HighPassOthers(this IPlayerEffect? player, float freq, Fading fading) => player?.HighPassOthers(freq, fading);
}
