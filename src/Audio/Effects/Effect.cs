namespace Tovin.NuvoAudio;

/// <summary>A request for a mixer effect, for <see cref="NuvoAudio.SetEffect"/>. The default value, of type None, resets all effects.</summary>
public struct Effect : IComparable<Effect>
{
    /// <summary>Creates the effect at its recommended value: a low-pass made this way filters at 300 Hz, it is not off.</summary>
    public Effect(EffectType type)
    {
        Type = type;
        Value = type switch
        {
            EffectType.Volume => Defaults.Volume,
            EffectType.LowPass => NuvoAdvice.LowPassFrequency,
            EffectType.HighPass => NuvoAdvice.HighPassFrequency,
            _ => 0,
        };
    }

    internal Effect(EffectType type, float value, Fading fading, bool isDominator = false) : this(type)
    {
        Value = value;
        fading.FadeIn = Finite.Or(fading.FadeIn, 0);
        fading.FadeOut = Finite.Or(fading.FadeOut, 0);
        Fading = fading;
        IsDominator = isDominator;
    }

    internal Effect(string exposedParaName, float value, Fading fading) : this(EffectType.Custom, value, fading) => CustomExposedParameter = exposedParaName;

    /// <summary>Decibels for a volume, hertz for a filter, the raw value for a custom parameter.</summary>
    public float Value
    {
        readonly get;
        private set
        {
            if (Type == EffectType.None)
                Log.Error(Utility.LogTitle + "EffectParameter's EffectType must be set before the Value");
            else if (Type == EffectType.Volume)
                field = value.ToDecibel();
            else if (Type is EffectType.LowPass or EffectType.HighPass ? AudioExtension.IsValidFrequency(value) : Finite.Check(value))
                field = value;
        }
    }

    public EffectType Type { get; }

    public Fading Fading { get; }

    public string? CustomExposedParameter { get; }

    public bool IsDominator { get; }

    public static Effect HighPass(float frequency, float fadeTime = 0, Ease ease = NuvoAdvice.HighPassInEase) =>
        new(EffectType.HighPass, frequency, SingleFading(fadeTime, ease));

    public static Effect ResetHighPass(float fadeTime = 0, Ease ease = NuvoAdvice.HighPassOutEase) => HighPass(Defaults.HighPass, fadeTime, ease);

    public static Effect LowPass(float frequency, float fadeTime = 0, Ease ease = NuvoAdvice.LowPassInEase) =>
        new(EffectType.LowPass, frequency, SingleFading(fadeTime, ease));

    public static Effect ResetLowPass(float fadeTime = 0, Ease ease = NuvoAdvice.LowPassOutEase) => LowPass(Defaults.LowPass, fadeTime, ease);

    /// <summary>Moves any parameter that the mixer exposes.</summary>
    public static Effect Custom(string exposedParameterName, float value, float fadeTime = 0, Ease ease = Ease.Linear) =>
        new(exposedParameterName, value, SingleFading(fadeTime, ease));

    /// <summary>True when the value turns the effect off.</summary>
    public readonly bool IsDefault() => Type switch
    {
        EffectType.Volume => Value == AudioConstant.FullDecibelVolume,
        EffectType.LowPass => Value == Defaults.LowPass,
        EffectType.HighPass => Value == Defaults.HighPass,
        _ => false,
    };

    /// <summary>Orders by type, then by intensity: the higher volume, the higher high-pass and the lower low-pass are greater.</summary>
    public readonly int CompareTo(Effect other) => Type != other.Type ? ((int)Type).CompareTo((int)other.Type) : Type switch
    {
        EffectType.Volume or EffectType.HighPass => Value.CompareTo(other.Value),
        EffectType.LowPass => other.Value.CompareTo(Value),
        _ => 0,
    };

    private static Fading SingleFading(float fadeTime, Ease ease) => new(fadeTime, 0, ease, Ease.Linear);

    /// <summary>The values at which an effect is off.</summary>
    public static class Defaults
    {
        public const float Volume = AudioConstant.FullVolume;
        public const float LowPass = AudioConstant.MaxFrequency;
        public const float HighPass = AudioConstant.MinFrequency;
    }
}
