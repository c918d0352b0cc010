namespace Tovin.Extension;

/// <summary>Forwards to the source of a pooled player and, when disposed, restores the properties written through it to their defaults.</summary>
public class AudioSourceProxy(AudioEmitter source) : IAudioSourceProxy, IDisposable
{
    // By setter: each property has its own static lambda.
    private readonly Dictionary<Delegate, Action> restorers = new(ReferenceEqualityComparer.Instance);
    private bool isDetached;

    public float volume { get => source.Volume; set => Write(value, Defaults.volume, static (s, v) => s.Volume = v); }

    public float pitch { get => source.Pitch; set => Write(value, Defaults.pitch, static (s, v) => s.Pitch = v); }

    public float time { get => source.Time; set => Write(value, Defaults.time, static (s, v) => WithoutFadeIn(s).Time = v); }

    public int timeSamples
    {
        get => source.SamplePosition;
        set => Write(value, Defaults.timeSamples, static (s, v) => WithoutFadeIn(s).SamplePosition = v);
    }

    public MixerGroup? outputAudioMixerGroup { get => source.Output; set => Write(value, Defaults.outputAudioMixerGroup, static (s, v) => s.Output = v); }

    public bool loop { get => source.Loop; set => Write(value, Defaults.loop, static (s, v) => s.Loop = v); }

    public bool ignoreListenerVolume
    {
        get => source.IgnoreListenerVolume;
        set => Write(value, Defaults.ignoreListenerVolume, static (s, v) => s.IgnoreListenerVolume = v);
    }

    public bool playOnAwake { get => source.PlayOnActivation; set => Write(value, Defaults.playOnAwake, static (s, v) => s.PlayOnActivation = v); }

    public bool ignoreListenerPause
    {
        get => source.IgnoreListenerPause;
        set => Write(value, Defaults.ignoreListenerPause, static (s, v) => s.IgnoreListenerPause = v);
    }

    public VelocityUpdate velocityUpdateMode
    {
        get => source.VelocityUpdate;
        set => Write(value, Defaults.velocityUpdateMode, static (s, v) => s.VelocityUpdate = v);
    }

    public float panStereo { get => source.Pan; set => Write(value, Defaults.panStereo, static (s, v) => s.Pan = v); }

    public float spatialBlend { get => source.SpatialBlend; set => Write(value, Defaults.spatialBlend, static (s, v) => s.SpatialBlend = v); }

    public bool spatialize { get => source.Spatialize; set => Write(value, Defaults.spatialize, static (s, v) => s.Spatialize = v); }

    public bool spatializePostEffects
    {
        get => source.SpatializeAfterEffects;
        set => Write(value, Defaults.spatializePostEffects, static (s, v) => s.SpatializeAfterEffects = v);
    }

    public float reverbZoneMix { get => source.ReverbZoneMix; set => Write(value, Defaults.reverbZoneMix, static (s, v) => s.ReverbZoneMix = v); }

    public bool bypassEffects { get => source.BypassEffects; set => Write(value, Defaults.bypassEffects, static (s, v) => s.BypassEffects = v); }

    public bool bypassListenerEffects
    {
        get => source.BypassListenerEffects;
        set => Write(value, Defaults.bypassListenerEffects, static (s, v) => s.BypassListenerEffects = v);
    }

    public bool bypassReverbZones
    {
        get => source.BypassReverbZones;
        set => Write(value, Defaults.bypassReverbZones, static (s, v) => s.BypassReverbZones = v);
    }

    public float dopplerLevel { get => source.DopplerLevel; set => Write(value, Defaults.dopplerLevel, static (s, v) => s.DopplerLevel = v); }

    public float spread { get => source.Spread; set => Write(value, Defaults.spread, static (s, v) => s.Spread = v); }

    public int priority { get => source.Priority; set => Write(value, Defaults.priority, static (s, v) => s.Priority = v); }

    public bool mute { get => source.Mute; set => Write(value, Defaults.mute, static (s, v) => s.Mute = v); }

    public float minDistance { get => source.MinDistance; set => Write(value, Defaults.minDistance, static (s, v) => s.MinDistance = v); }

    public float maxDistance { get => source.MaxDistance; set => Write(value, Defaults.maxDistance, static (s, v) => s.MaxDistance = v); }

    public Rolloff rolloffMode { get => source.Rolloff; set => Write(value, Defaults.rolloffMode, static (s, v) => s.Rolloff = v); }

    public SoundClip? clip { get => source.Clip; set => Write(value, Defaults.clip, static (s, v) => s.Clip = v); }

    private static IAudioSourceProxy Defaults => Empty.AudioSource;

    public Curve? GetCustomCurve(AudioCurve type) => source.GetCurve(type);

    public void SetCustomCurve(AudioCurve type, Curve? curve)
    {
        if (!isDetached)
            source.SetCurve(type, curve);
    }

    public bool GetAmbisonicDecoderFloat(int index, out float value) => Defaults.GetAmbisonicDecoderFloat(index, out value);

    public bool SetAmbisonicDecoderFloat(int index, float value) => Defaults.SetAmbisonicDecoderFloat(index, value);

    public bool GetSpatializerFloat(int index, out float value) => Defaults.GetSpatializerFloat(index, out value);

    public bool SetSpatializerFloat(int index, float value) => Defaults.SetSpatializerFloat(index, value);

    public void Dispose()
    {
        foreach (Action restore in restorers.Values)
            restore();
        restorers.Clear();
    }

    /// <summary>Disposes the proxy and ignores later writes, which would reach the player's next sound.</summary>
    internal void Detach()
    {
        Dispose();
        isDetached = true;
    }

    // The source begins anew at each new position. A fade-in that is over must not be repeated.
    private static AudioEmitter WithoutFadeIn(AudioEmitter source)
    {
        if (source.SamplePosition - source.Range.CutAtStart > source.Range.FirstFadeIn.Frames)
            source.Range = source.Range with { FirstFadeIn = default };
        return source;
    }

    private void Write<T>(T value, T defaultValue, Action<AudioEmitter, T> setter)
    {
        if (isDetached || (value is float number && !NuvoAudio.Finite.Check(number, "An audio source value")))
            return;
        setter(source, value);
        if (!restorers.ContainsKey(setter))
            restorers.Add(setter, Restorer(setter, defaultValue));
    }

    // Separate from Write, so that only the first write of a property allocates the closure.
    private Action Restorer<T>(Action<AudioEmitter, T> setter, T defaultValue) => () => setter(source, defaultValue);
}
