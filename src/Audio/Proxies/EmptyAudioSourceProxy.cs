namespace Tovin.Extension;

/// <summary>Ignores writes and reports the defaults of an audio source.</summary>
public class EmptyAudioSourceProxy : IAudioSourceProxy
{
    public float volume { get => 1; set { } }
    public float pitch { get => 1; set { } }
    public float time { get => 0; set { } }
    public int timeSamples { get => 0; set { } }
    public MixerGroup? outputAudioMixerGroup { get => null; set { } }
    public bool loop { get => false; set { } }
    public bool ignoreListenerVolume { get => false; set { } }
    public bool playOnAwake { get => true; set { } }
    public bool ignoreListenerPause { get => false; set { } }
    public VelocityUpdate velocityUpdateMode { get => VelocityUpdate.Auto; set { } }
    public float panStereo { get => 0; set { } }
    public float spatialBlend { get => 0; set { } }
    public bool spatialize { get => false; set { } }
    public bool spatializePostEffects { get => false; set { } }
    public float reverbZoneMix { get => 1; set { } }
    public bool bypassEffects { get => false; set { } }
    public bool bypassListenerEffects { get => false; set { } }
    public bool bypassReverbZones { get => false; set { } }
    public float dopplerLevel { get => 1; set { } }
    public float spread { get => 0; set { } }
    public int priority { get => AudioConstant.DefaultPriority; set { } }
    public bool mute { get => false; set { } }
    public float minDistance { get => 1; set { } }
    public float maxDistance { get => 500; set { } }
    public Rolloff rolloffMode { get => Rolloff.Logarithmic; set { } }
    public SoundClip? clip { get => null; set { } }

    public Curve? GetCustomCurve(AudioCurve type) => null;

    public void SetCustomCurve(AudioCurve type, Curve? curve) { }

    public bool GetAmbisonicDecoderFloat(int index, out float value) => GetSpatializerFloat(index, out value);

    public bool SetAmbisonicDecoderFloat(int index, float value) => false;

    public bool GetSpatializerFloat(int index, out float value)
    {
        value = 0;
        return false;
    }

    public bool SetSpatializerFloat(int index, float value) => false;
}
