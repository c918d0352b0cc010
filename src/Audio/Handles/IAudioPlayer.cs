namespace Tovin.NuvoAudio;

// Members that share a name with an extension method are internal: an instance member would hide the extension, and only that accepts a null handle.

/// <summary>
/// The handle of one play; most commands are in <see cref="NuvoAudioChainingMethod"/>. Once the play has ended, commands log a warning and do nothing.
/// Callbacks run on the main thread, and an exception in one is logged. The player passed to a callback is pooled: keep the handle instead.
/// </summary>
public interface IAudioPlayer : IEffectDecoratable, IVolumeSettable, IMusicDecoratable, IAudioStoppable, ISchedulable
{
    /// <summary>Raised when the play ends. Unlike <see cref="OnEnd"/>, it accepts the same callback twice.</summary>
    event Action<SoundID>? OnEndPlaying;

    SoundID ID { get; }

    /// <summary>True until the play ends, also before its start and while paused. Safe to poll on an ended play.</summary>
    bool IsActive { get; }

    /// <summary>True while the sound is playing or waiting for a scheduled start. Safe to poll on an ended play.</summary>
    bool IsPlaying { get; }

    /// <summary>Null before the start and after the end.</summary>
    INuvoAudioClip? CurrentPlayingClip { get; }

    /// <summary>Null once the play has ended, and for a play that was refused.</summary>
    IAudioSourceProxy? AudioSource { get; }

    /// <summary>Invoked once when the sound starts. It is not invoked for a delayed or scheduled start.</summary>
    IAudioPlayer OnStart(Action<IAudioPlayer>? onStart);

    /// <summary>Invoked every frame while the sound plays or fades.</summary>
    IAudioPlayer OnUpdate(Action<IAudioPlayer>? onUpdate);

    /// <summary>Invoked once when the play ends, for whatever reason.</summary>
    IAudioPlayer OnEnd(Action<SoundID>? onEnd);

    IAudioPlayer SetFadeInEase(Ease ease);

    IAudioPlayer SetFadeOutEase(Ease ease);

    /// <summary>Fills the array with the latest samples of one channel, before the mixer.</summary>
    /// <param name="channels">The channel index.</param>
    void GetOutputData(float[] samples, int channels);

    /// <summary>Fills the array with the spectrum of one channel, before the mixer, from 0 to half the output sample rate.</summary>
    /// <param name="channels">The channel index.</param>
    void GetSpectrumData(float[] samples, int channels, SpectrumWindow window);

    /// <summary>Adds a filter to this play, at most one of each type, and passes its proxy to <paramref name="onSet"/> within the call.</summary>
    IAudioPlayer AddAudioEffect<TFilter, TProxy>(Action<TProxy>? onSet) where TFilter : Component where TProxy : class;

    IAudioPlayer RemoveAudioEffect<TFilter>() where TFilter : Component;

    internal IAudioPlayer SetVelocity(int velocity);

    internal IAudioPlayer SetPitch(float pitch, float fadeTime);

    internal IAudioPlayer OnAudioFilterRead(Action<float[], int>? onAudioFilterRead);
}
