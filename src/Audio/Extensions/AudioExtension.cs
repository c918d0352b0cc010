using static Tovin.Extension.AudioConstant;

namespace Tovin.Extension;

/// <summary>Volume, frequency, mixer and clip helpers. With boost a volume may reach 10 (+20 dB), without it 1 (0 dB).</summary>
public static class AudioExtension
{
    public const float SecondsPerMinute = 60;

    public struct AudioClipSetting
    {
        public int Frequency;
        public int Channels;
        public int Samples;
        public bool Ambisonic;
        public ClipLoading LoadType;
        public bool PreloadAudioData;
        public bool LoadInBackground;
        public ClipState LoadState;
    }

    /// <summary>Converts a linear gain to decibels; 0 and below give -80 dB.</summary>
    public static float ToDecibel(this float vol, bool allowBoost = true) => DefaultDecibelVolumeScale * MathF.Log10(vol.ClampNormalize(allowBoost));

    /// <summary>Clamps a linear gain to the valid range; NaN gives the minimum.</summary>
    public static float ClampNormalize(this float vol, bool allowBoost = false) =>
        vol > MinVolume ? Math.Min(vol, allowBoost ? MaxVolume : FullVolume) : MinVolume;

    /// <summary>Converts decibels to a linear gain.</summary>
    public static float ToNormalizeVolume(this float dB, bool allowBoost = true)
    {
        if (dB >= (allowBoost ? MaxDecibelVolume : FullDecibelVolume))
            return allowBoost ? MaxVolume : FullVolume;
        return dB > MinDecibelVolume ? MathF.Pow(10, dB / DefaultDecibelVolumeScale) : MinVolume;
    }

    public static float ClampDecibel(this float dB, bool allowBoost = false) =>
        Math.Clamp(dB, MinDecibelVolume, allowBoost ? MaxDecibelVolume : FullDecibelVolume);

    /// <summary>True from 10 to 22000 Hz; logs an error otherwise.</summary>
    public static bool IsValidFrequency(float freq)
    {
        if (freq is >= MinFrequency and <= MaxFrequency)
            return true;
        Log.Error($"The given frequency should be in {MinFrequency}Hz ~ {MaxFrequency}Hz.");
        return false;
    }

    public static float TempoToTime(float bpm, int beats) => bpm == 0 ? 0 : SecondsPerMinute / bpm * beats;

    /// <summary>False without a mixer or a parameter name.</summary>
    public static bool SafeSetFloat(this Mixer? mixer, string? parameterName, float value)
    {
        if (mixer == null || string.IsNullOrEmpty(parameterName))
            return false;
        mixer.Set(parameterName, value);
        return true;
    }

    /// <summary>False without a mixer or a parameter name, and for a parameter that the mixer does not expose.</summary>
    public static bool SafeGetFloat(this Mixer? mixer, string? parameterName, out float value)
    {
        value = 0;
        return mixer != null && !string.IsNullOrEmpty(parameterName) && mixer.TryGet(parameterName, out value);
    }

    /// <summary>Silences one volume parameter and sets another to <paramref name="targetVol"/> dB.</summary>
    public static void ChangeChannel(this Mixer? mixer, string? from, string? to, float targetVol)
    {
        mixer.SafeSetFloat(from, MinDecibelVolume);
        mixer.SafeSetFloat(to, targetVol);
    }

    /// <summary>The number of samples per channel in that time.</summary>
    public static int GetTimeSample(this SoundClip clip, float seconds, MidpointRounding rounding = MidpointRounding.AwayFromZero) =>
        (int)Math.Round(clip.Frequency * seconds, rounding);

    /// <summary>The number of samples of all channels together in that time.</summary>
    public static int GetDataSample(this SoundClip clip, float seconds, MidpointRounding rounding = MidpointRounding.AwayFromZero) =>
        (int)Math.Round(clip.Frequency * clip.Channels * seconds, rounding);

    /// <summary>Reads the interleaved samples that remain after trimming the given times off the start and the end.</summary>
    public static bool TryGetSampleData(this SoundClip clip, out float[] samples, float startPosInSecond = 0, float endPosInSecond = 0)
    {
        int count = clip.GetDataSample(clip.Length - endPosInSecond - startPosInSecond);
        samples = new float[Math.Max(0, count)];
        if (count >= 0 && clip.Read(samples, clip.GetTimeSample(startPosInSecond)))
            return true;
        Log.Error($"Can't get audio clip : {clip.Name} 's sample data!");
        return false;
    }

    /// <summary>Like <see cref="TryGetSampleData"/>; null on failure.</summary>
    public static float[]? GetSampleData(this SoundClip clip, float startPosInSecond = 0, float endPosInSecond = 0) =>
        clip.TryGetSampleData(out float[] samples, startPosInSecond, endPosInSecond) ? samples : null;

    /// <summary>Creates a clip from interleaved samples. The caller owns it.</summary>
    public static SoundClip CreateAudioClip(string name, float[] samples, AudioClipSetting setting)
    {
        bool streamed = setting.LoadType == ClipLoading.Streaming;
        var clip = SoundClip.Create(name, samples.Length / setting.Channels, setting.Channels, setting.Frequency, streamed);
        clip.Write(samples, 0);
        return clip;
    }

    public static AudioClipSetting GetAudioClipSetting(this SoundClip clip, bool isMono = false) => new()
    {
        Frequency = clip.Frequency,
        Channels = isMono ? 1 : clip.Channels,
        Samples = clip.Samples,
        Ambisonic = clip.Ambisonic,
        LoadType = clip.Loading,
        PreloadAudioData = clip.Preload,
        LoadInBackground = clip.LoadInBackground,
        LoadState = clip.State,
    };

    public static double GetPreciseLength(this SoundClip clip) => (double)clip.Samples / clip.Frequency;

    /// <summary>The playback position in seconds; 0 without a clip.</summary>
    public static double GetPreciseTime(this AudioEmitter source) => source.Clip == null ? 0 : (double)source.SamplePosition / source.Clip.Frequency;
}
