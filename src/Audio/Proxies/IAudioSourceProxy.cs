namespace Tovin.Extension;

/// <summary>
/// The <see cref="AudioEmitter"/> of a play, which documents the values. What is written here is undone when the play ends, and later writes are ignored.
/// It does not follow a seamless or chained play to its next player: ask the handle again.
/// </summary>
public interface IAudioSourceProxy
{
    float volume { get; set; }
    float pitch { get; set; }

    /// <summary>To begin in the middle of a sound, set this in <see cref="NuvoAudio.IAudioPlayer.OnStart"/>: before, it is lost.</summary>
    float time { get; set; }

    int timeSamples { get; set; }
    MixerGroup? outputAudioMixerGroup { get; set; }
    bool loop { get; set; }
    bool ignoreListenerVolume { get; set; }
    bool playOnAwake { get; set; }
    bool ignoreListenerPause { get; set; }
    VelocityUpdate velocityUpdateMode { get; set; }
    float panStereo { get; set; }
    float spatialBlend { get; set; }
    bool spatialize { get; set; }
    bool spatializePostEffects { get; set; }
    float reverbZoneMix { get; set; }
    bool bypassEffects { get; set; }
    bool bypassListenerEffects { get; set; }
    bool bypassReverbZones { get; set; }
    float dopplerLevel { get; set; }
    float spread { get; set; }
    int priority { get; set; }
    bool mute { get; set; }
    float minDistance { get; set; }
    float maxDistance { get; set; }
    Rolloff rolloffMode { get; set; }
    SoundClip? clip { get; set; }

    Curve? GetCustomCurve(AudioCurve type);

    void SetCustomCurve(AudioCurve type, Curve? curve);

    /// <summary>False: the engine has no ambisonic decoder, so no index is valid.</summary>
    bool GetAmbisonicDecoderFloat(int index, out float value);

    /// <inheritdoc cref="GetAmbisonicDecoderFloat"/>
    bool SetAmbisonicDecoderFloat(int index, float value);

    /// <summary>False: the engine has no spatializer plug-in, so no index is valid.</summary>
    bool GetSpatializerFloat(int index, out float value);

    /// <inheritdoc cref="GetSpatializerFloat"/>
    bool SetSpatializerFloat(int index, float value);
}
