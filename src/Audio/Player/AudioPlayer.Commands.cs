namespace Tovin.NuvoAudio.Runtime;

public partial class AudioPlayer
{
    public event Action<SoundID>? OnEndPlaying
    {
        add => onEnd += value;
        remove => onEnd -= value;
    }

    IAudioSourceProxy IAudioPlayer.AudioSource
    {
        get
        {
            if (IsActive && AudioSource != null)
                return proxy ??= new AudioSourceProxy(AudioSource);
            Log.Error(Utility.LogTitle + "The audio player is not playing! Please consider accessing the AudioSource via OnStart() or OnUpdate() methods.");
            return Empty.AudioSource;
        }
    }

    public IAudioPlayer OnStart(Action<IAudioPlayer>? onStart) => Subscribe(ref this.onStart, onStart);

    public IAudioPlayer OnUpdate(Action<IAudioPlayer>? onUpdate) => Subscribe(ref this.onUpdate, onUpdate);

    public IAudioPlayer OnEnd(Action<SoundID>? onEnd) => Subscribe(ref this.onEnd, onEnd);

    public IAudioPlayer SetFadeInEase(Ease ease)
    {
        Pref.SetFadeInEase(ease);
        return this;
    }

    public IAudioPlayer SetFadeOutEase(Ease ease)
    {
        Pref.SetFadeOutEase(ease);
        return this;
    }

    public void GetOutputData(float[] samples, int channels) => AudioSource.ReadOutput(samples, channels);

    public void GetSpectrumData(float[] samples, int channels, SpectrumWindow window) => AudioSource.ReadSpectrum(samples, channels, window);

    IAudioPlayer IAudioPlayer.AddAudioEffect<TFilter, TProxy>(Action<TProxy>? onSet)
    {
        if (!IsActive)
            Log.Error($"{Utility.LogTitle}Cannot add {typeof(TFilter).Name} to inactive audio player!");
        else if (filters.Contains<TFilter>())
            Log.Warning($"{Utility.LogTitle}Effect {typeof(TFilter).Name} already exists!", this);
        else
            Callbacks.Run(onSet, filters.Add<TFilter, TProxy>()!);
        return this;
    }

    IAudioPlayer IAudioPlayer.RemoveAudioEffect<TFilter>()
    {
        if (!IsActive)
            Log.Error($"{Utility.LogTitle}Cannot remove {typeof(TFilter).Name} from inactive audio player!");
        else if (filters.IsEmpty)
            Log.Warning(Utility.LogTitle + "No effects to remove from audio player!");
        else
            filters.Remove<TFilter>();
        return this;
    }

    IAudioPlayer IAudioPlayer.OnAudioFilterRead(Action<float[], int>? onAudioFilterRead)
    {
        filters.SetReader(onAudioFilterRead);
        return this;
    }

    IAudioPlayer IAudioPlayer.SetVelocity(int velocity)
    {
        Pref.SetVelocity(velocity);
        return this;
    }

    IAudioPlayer IAudioPlayer.SetPitch(float pitch, float fadeTime)
    {
        if (Finite.Check(pitch))
            this.pitch.Set(pitch, Finite.Or(fadeTime, 0));
        return this;
    }

    IAudioPlayer IVolumeSettable.SetVolume(float vol, float fadeTime)
    {
        if (Finite.Check(vol))
            Track.TrackVolume.FadeTo(vol, Finite.Or(fadeTime, 0));
        return this;
    }

    IAudioPlayer ISchedulable.SetScheduledStartTime(double dspTime)
    {
        if (Finite.Check(dspTime))
            playback.MoveStart(dspTime);
        return this;
    }

    IAudioPlayer ISchedulable.SetScheduledEndTime(double dspTime)
    {
        if (!Finite.Check(dspTime))
            return this;
        Pref.ScheduledEndTime = dspTime;
        if (playback.Clip != null)
            AudioSource.EndAt(dspTime);
        return this;
    }

    IAudioPlayer ISchedulable.SetDelay(float time)
    {
        if (Finite.Check(time))
            playback.MoveStart(AudioOutput.Clock + time);
        return this;
    }

    void IAudioStoppable.Stop(float fadeOut, Action? onFinished)
    {
        // Only here: the menu's own music must not end the music that the menu has just paused.
        playback.DropPause();
        Stop(Finite.Or(fadeOut, FadeData.UseClipSetting), StopMode.Stop, onFinished);
    }

    void IAudioStoppable.Pause(float fadeTime) => Stop(Finite.Or(fadeTime, FadeData.UseClipSetting), StopMode.Pause, onFinished: null);

    void IAudioStoppable.UnPause(float fadeTime)
    {
        playback.FinishPause();
        if (!playback.IsHeld)
            return;
        Pref.SetNextFadeIn(Finite.Or(fadeTime, FadeData.UseClipSetting));
        Play();
    }

    // An ending player takes no new role: its decorators are already being recycled.
    IMusicPlayer IMusicDecoratable.AsBGM() => IsEnding ? Empty.MusicPlayer : Utility.GetOrCreateDecorator(ref decorators, () => new MusicPlayer(this));

    IPlayerEffect IEffectDecoratable.AsDominator() =>
        IsEnding ? Empty.DominatorPlayer : Utility.GetOrCreateDecorator(ref decorators, () => new DominatorPlayer(this));

    private AudioPlayer Subscribe<T>(ref Action<T>? subscribers, Action<T>? subscriber)
    {
        subscribers -= subscriber;
        subscribers += subscriber;
        return this;
    }
}
