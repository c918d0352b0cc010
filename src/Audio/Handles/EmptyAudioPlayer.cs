namespace Tovin.NuvoAudio.Runtime;

public class EmptyAudioPlayer : IAudioPlayer
{
    public event Action<SoundID>? OnEndPlaying { add { } remove { } }

    public SoundID ID => SoundID.Invalid;

    public bool IsActive => false;

    public bool IsPlaying => false;

    public INuvoAudioClip? CurrentPlayingClip => null;

    public IAudioSourceProxy? AudioSource => null;

    public IAudioPlayer OnStart(Action<IAudioPlayer>? onStart) => this;

    public IAudioPlayer OnUpdate(Action<IAudioPlayer>? onUpdate) => this;

    public IAudioPlayer OnEnd(Action<SoundID>? onEnd) => this;

    public IAudioPlayer SetFadeInEase(Ease ease) => this;

    public IAudioPlayer SetFadeOutEase(Ease ease) => this;

    public void GetOutputData(float[] samples, int channels) { }

    public void GetSpectrumData(float[] samples, int channels, SpectrumWindow window) { }

    IAudioPlayer IAudioPlayer.AddAudioEffect<TFilter, TProxy>(Action<TProxy>? onSet) => this;

    IAudioPlayer IAudioPlayer.RemoveAudioEffect<TFilter>() => this;

    IAudioPlayer IAudioPlayer.SetVelocity(int velocity) => this;

    IAudioPlayer IAudioPlayer.SetPitch(float pitch, float fadeTime) => this;

    IAudioPlayer IAudioPlayer.OnAudioFilterRead(Action<float[], int>? onAudioFilterRead) => this;

    IAudioPlayer IVolumeSettable.SetVolume(float vol, float fadeTime) => this;

    IAudioPlayer ISchedulable.SetScheduledStartTime(double dspTime) => this;

    IAudioPlayer ISchedulable.SetScheduledEndTime(double dspTime) => this;

    IAudioPlayer ISchedulable.SetDelay(float time) => this;

    void IAudioStoppable.Stop(float fadeOut, Action? onFinished) { }

    void IAudioStoppable.Pause(float fadeTime) { }

    void IAudioStoppable.UnPause(float fadeTime) { }

    IMusicPlayer IMusicDecoratable.AsBGM() => Empty.MusicPlayer;

    IPlayerEffect IEffectDecoratable.AsDominator() => Empty.DominatorPlayer;
}
