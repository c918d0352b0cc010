namespace Tovin.NuvoAudio;

/// <summary>How an effect fades in and, after an automatic end, out again. Times are in seconds.</summary>
public struct Fading(float fadeIn, float fadeOut, Ease fadeInEase, Ease fadeOutEase)
{
    public float FadeIn = fadeIn;
    public float FadeOut = fadeOut;
    public Ease FadeInEase = fadeInEase;
    public Ease FadeOutEase = fadeOutEase;

    /// <summary>Uses the eases recommended for the effect type.</summary>
    public Fading(float fadeIn, float fadeOut, EffectType effectType) : this(fadeIn, fadeOut, Ease.Linear, Ease.Linear)
    {
        if (effectType == EffectType.LowPass)
        {
            FadeInEase = NuvoAdvice.LowPassInEase;
            FadeOutEase = NuvoAdvice.LowPassOutEase;
        }
        else if (effectType == EffectType.HighPass)
        {
            FadeInEase = NuvoAdvice.HighPassInEase;
            FadeOutEase = NuvoAdvice.HighPassOutEase;
        }
    }

    public Fading(float fadeTime, EffectType effectType) : this(fadeTime, fadeTime, effectType) { }

    public Fading(EffectType effectType) : this(0, effectType) { }
}
