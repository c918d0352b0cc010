namespace Tovin.NuvoAudio.Runtime;

public class AudioTypePlaybackPreference : IAudioPlaybackPref
{
    public static readonly Action<AudioTypePlaybackPreference, float> OnSetVolume = SetVolume;
    public static readonly Action<AudioTypePlaybackPreference, float> OnSetpitch = SetPitch;
    public static readonly Action<AudioTypePlaybackPreference, SetEffectParameter> OnSetEffect = SetEffect;

    public float Volume { get; private set; } = AudioConstant.FullVolume;

    public float Pitch { get; private set; } = AudioConstant.DefaultPitch;

    public EffectType EffectType { get; private set; }

    public static void SetVolume(AudioTypePlaybackPreference preference, float vol) => preference.Volume = vol;

    public static void SetPitch(AudioTypePlaybackPreference preference, float pitch) => preference.Pitch = pitch;

    public static void SetEffect(AudioTypePlaybackPreference preference, SetEffectParameter parameter) =>
        preference.EffectType = preference.EffectType.With(parameter.EffectType, parameter.Mode);

    public record struct SetEffectParameter(EffectType EffectType, SetEffectMode Mode);
}
