namespace Tovin.NuvoAudio;

/// <summary>The handle that game code gets for a play. It follows the play from player to player, and is cut off when the play ends.</summary>
public class AudioPlayerInstanceWrapper(AudioPlayer instance) : InstanceWrapper<AudioPlayer>(instance), IAudioPlayer, IMusicPlayer, IPlayerEffect
{
    public event Action<SoundID>? OnEndPlaying
    {
        add => Player?.OnEndPlaying += value;
        remove => Player?.OnEndPlaying -= value;
    }

    public SoundID ID => Player?.ID ?? SoundID.Invalid;

    public bool IsActive => InstanceOrNull?.IsActive ?? false;

    public bool IsPlaying => InstanceOrNull?.IsPlaying ?? false;

    public INuvoAudioClip? CurrentPlayingClip => Player?.CurrentPlayingClip;

    IAudioSourceProxy? IAudioPlayer.AudioSource => Player?.AudioSource;

    private IAudioPlayer? Player => Instance;

    /// <summary>The player that serves the play now; null once the play has ended.</summary>
    public static explicit operator AudioPlayer?(AudioPlayerInstanceWrapper? wrapper) => wrapper?.InstanceOrNull;

    /// <summary>Moves the handle to a successor player, along with the update and end subscribers, the decorators and the added filters.</summary>
    public override void UpdateInstance(AudioPlayer newInstance)
    {
        // A decorator only follows: the handle has already moved the rest.
        if (this is not AudioPlayerDecorator)
            InstanceOrNull?.TransferTo(newInstance);
        base.UpdateInstance(newInstance);
    }

    public IAudioPlayer SetFadeInEase(Ease ease) => Wrap(Player?.SetFadeInEase(ease));

    public IAudioPlayer SetFadeOutEase(Ease ease) => Wrap(Player?.SetFadeOutEase(ease));

    public void GetOutputData(float[] samples, int channels) => Player?.GetOutputData(samples, channels);

    public void GetSpectrumData(float[] samples, int channels, SpectrumWindow window) => Player?.GetSpectrumData(samples, channels, window);

    IAudioPlayer IAudioPlayer.OnStart(Action<IAudioPlayer>? onStart) => Wrap(Player?.OnStart(onStart));

    IAudioPlayer IAudioPlayer.OnUpdate(Action<IAudioPlayer>? onUpdate) => Wrap(Player?.OnUpdate(onUpdate));

    IAudioPlayer IAudioPlayer.OnEnd(Action<SoundID>? onEnd) => Wrap(Player?.OnEnd(onEnd));

    IAudioPlayer IAudioPlayer.OnAudioFilterRead(Action<float[], int>? onAudioFilterRead) => Wrap(Player?.OnAudioFilterRead(onAudioFilterRead));

    IAudioPlayer IAudioPlayer.SetVelocity(int velocity) => Wrap(Player?.SetVelocity(velocity));

    IAudioPlayer IAudioPlayer.SetPitch(float pitch, float fadeTime) => Wrap(Player?.SetPitch(pitch, fadeTime));

    IAudioPlayer IAudioPlayer.AddAudioEffect<TFilter, TProxy>(Action<TProxy>? onSet) => Wrap(Player?.AddAudioEffect<TFilter, TProxy>(onSet));

    IAudioPlayer IAudioPlayer.RemoveAudioEffect<TFilter>() => Wrap(Player?.RemoveAudioEffect<TFilter>());

    IAudioPlayer IVolumeSettable.SetVolume(float vol, float fadeTime) => Wrap(Player?.SetVolume(vol, fadeTime));

    IAudioPlayer ISchedulable.SetScheduledStartTime(double dspTime) => Wrap(Player?.SetScheduledStartTime(dspTime));

    IAudioPlayer ISchedulable.SetScheduledEndTime(double dspTime) => Wrap(Player?.SetScheduledEndTime(dspTime));

    IAudioPlayer ISchedulable.SetDelay(float time) => Wrap(Player?.SetDelay(time));

    void IAudioStoppable.Stop(float fadeOut, Action? onFinished) => Player?.Stop(fadeOut, onFinished);

    void IAudioStoppable.Pause(float fadeTime) => Player?.Pause(fadeTime);

    void IAudioStoppable.UnPause(float fadeTime) => Player?.UnPause(fadeTime);

    IMusicPlayer IMusicDecoratable.AsBGM() => Player?.AsBGM() == null ? Empty.MusicPlayer : this;

    IPlayerEffect IEffectDecoratable.AsDominator() => Player?.AsDominator() == null ? Empty.DominatorPlayer : this;

    IAudioPlayer IMusicPlayer.SetTransition(Transition transition, StopMode stopMode, float overrideFade)
    {
        GetDecorator<MusicPlayer>()?.SetTransition(transition, stopMode, overrideFade);
        return this;
    }

    IPlayerEffect IPlayerEffect.QuietOthers(float othersVol, Fading fading) => Dominate(EffectType.Volume, othersVol, fading);

    IPlayerEffect IPlayerEffect.LowPassOthers(float freq, Fading fading) => Dominate(EffectType.LowPass, freq, fading);

    IPlayerEffect IPlayerEffect.HighPassOthers(float freq, Fading fading) => Dominate(EffectType.HighPass, freq, fading);

    protected override void LogInstanceIsNull()
    {
        if (SoundManager.Current?.Setting.LogAccessRecycledPlayerWarning ?? true)
            Log.Warning(Utility.LogTitle + "Invalid operation. The audio player you're accessing has finished playing and has been recycled.");
    }

    private IPlayerEffect Dominate(EffectType type, float value, Fading fading)
    {
        GetDecorator<DominatorPlayer>()?.ApplyToOthers(type, value, fading);
        return this;
    }

    private T? GetDecorator<T>() where T : AudioPlayerDecorator => Instance is { } player && player.TryGetDecorator(out T? decorator) ? decorator : null;

    // The pooled player must not leak out through a chained call.
    private IAudioPlayer Wrap(IAudioPlayer? result) => result == null ? Empty.AudioPlayer : this;
}
