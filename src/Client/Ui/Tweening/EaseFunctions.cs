/// <summary>Easing curves, which map normalized time to progress.</summary>
public static class EaseFunctions
{
    private const float Pi = MathF.PI;
    private const float Overshoot = 1.70158f;
    private const float Period = 0.3f;
    private const float Shift = Period / 4;

    /// <summary>In the order of <see cref="Ease"/>.</summary>
    private static readonly EaseDelegate[] curves =
    [
        easeLinear,
        easeInQuad, easeOutQuad, easeInOutQuad, easeOutInQuad,
        easeInCubic, easeOutCubic, easeInOutCubic, easeOutInCubic,
        easeInQuart, easeOutQuart, easeInOutQuart, easeOutInQuart,
        easeInQuint, easeOutQuint, easeInOutQuint, easeOutInQuint,
        easeInExpo, easeOutExpo, easeInOutExpo, easeOutInExpo,
        easeInCirc, easeOutCirc, easeInOutCirc, easeOutInCirc,
        easeInSine, easeOutSine, easeInOutSine, easeOutInSine,
        easeInElastic, easeOutElastic, easeInOutElastic, easeOutInElastic,
        easeInBounce, easeOutBounce, easeInOutBounce, easeOutInBounce,
        easeInBack, easeOutBack, easeInOutBack, easeOutInBack,
    ];

    public delegate float EaseDelegate(float t);

    /// <summary>Content stores these as numbers, so their order must not change.</summary>
    public enum Ease
    {
        Linear = 0,
        QuadIn, QuadOut, QuadInOut, QuadOutIn,
        CubicIn, CubicOut, CubicInOut, CubicOutIn,
        QuartIn, QuartOut, QuartInOut, QuartOutIn,
        QuintIn, QuintOut, QuintInOut, QuintOutIn,
        ExpoIn, ExpoOut, ExpoInOut, ExpoOutIn,
        CircIn, CircOut, CircInOut, CircOutIn,
        SineIn, SineOut, SineInOut, SineOutIn,
        ElasticIn, ElasticOut, ElasticInOut, ElasticOutIn,
        BounceIn, BounceOut, BounceInOut, BounceOutIn,
        BackIn, BackOut, BackInOut, BackOutIn,
    }

    /// <summary>The function for an ease; linear for an undefined value.</summary>
    public static EaseDelegate GetEase(Ease ease) => (uint)ease < (uint)curves.Length ? curves[(int)ease] : curves[0];

    public static float easeLinear(float t) => t;

    public static float easeInQuad(float t) => t * t;
    public static float easeOutQuad(float t) => (2 - t) * t;
    public static float easeInOutQuad(float t) => Join(easeInQuad, easeOutQuad, t);
    public static float easeOutInQuad(float t) => Join(easeOutQuad, easeInQuad, t);

    public static float easeInCubic(float t) => t * t * t;
    public static float easeOutCubic(float t) => (t - 1) * (t - 1) * (t - 1) + 1;
    public static float easeInOutCubic(float t) => Join(easeInCubic, easeOutCubic, t);
    public static float easeOutInCubic(float t) => Join(easeOutCubic, easeInCubic, t);

    public static float easeInQuart(float t) => t * t * t * t;
    public static float easeOutQuart(float t) => 1 - (t - 1) * (t - 1) * (t - 1) * (t - 1);
    public static float easeInOutQuart(float t) => Join(easeInQuart, easeOutQuart, t);
    public static float easeOutInQuart(float t) => Join(easeOutQuart, easeInQuart, t);

    public static float easeInQuint(float t) => t * t * t * t * t;
    public static float easeOutQuint(float t) => (t - 1) * (t - 1) * (t - 1) * (t - 1) * (t - 1) + 1;
    public static float easeInOutQuint(float t) => Join(easeInQuint, easeOutQuint, t);
    public static float easeOutInQuint(float t) => Join(easeOutQuint, easeInQuint, t);

    public static float easeInExpo(float t) => t is 0 or 1 ? t : MathF.Pow(2, 10 * (t - 1));
    public static float easeOutExpo(float t) => t is 0 or 1 ? t : 1 - MathF.Pow(2, -10 * t);
    public static float easeInOutExpo(float t) => Join(easeInExpo, easeOutExpo, t);
    public static float easeOutInExpo(float t) => Join(easeOutExpo, easeInExpo, t);

    public static float easeInCirc(float t) => 1 - MathF.Sqrt(1 - t * t);
    public static float easeOutCirc(float t) => MathF.Sqrt(1 - (t - 1) * (t - 1));
    public static float easeInOutCirc(float t) => Join(easeInCirc, easeOutCirc, t);
    public static float easeOutInCirc(float t) => Join(easeOutCirc, easeInCirc, t);

    public static float easeInSine(float t) => 1 - MathF.Cos(t * Pi * 0.5f);
    public static float easeOutSine(float t) => MathF.Sin(t * Pi * 0.5f);
    public static float easeInOutSine(float t) => 0.5f - MathF.Cos(t * Pi) * 0.5f;
    public static float easeOutInSine(float t) => Join(easeOutSine, easeInSine, t);

    public static float easeInElastic(float t) => t is 0 or 1 ? t : MathF.Pow(2, 10 * (t - 1)) * MathF.Sin((Shift - (t - 1)) * 2 * Pi / Period);
    public static float easeOutElastic(float t) => t is 0 or 1 ? t : MathF.Pow(2, -10 * t) * MathF.Sin((t - Shift) * 2 * Pi / Period) + 1;
    public static float easeInOutElastic(float t) => Join(easeInElastic, easeOutElastic, t);
    public static float easeOutInElastic(float t) => Join(easeOutElastic, easeInElastic, t);

    public static float easeInBounce(float t) => 1 - easeOutBounce(1 - t);

    public static float easeOutBounce(float t)
    {
        const float steepness = 7.5625f;
        switch (t)
        {
            case < 4 / 11f:
                return steepness * t * t;
            case < 8 / 11f:
                t -= 6 / 11f;
                return steepness * t * t + 0.75f;
            case < 10 / 11f:
                t -= 9 / 11f;
                return steepness * t * t + 0.9375f;
            default:
                t -= 10.5f / 11;
                return steepness * t * t + 0.984375f;
        }
    }

    public static float easeInOutBounce(float t) => Join(easeInBounce, easeOutBounce, t);
    public static float easeOutInBounce(float t) => Join(easeOutBounce, easeInBounce, t);

    public static float easeInBack(float t) => t * t * ((Overshoot + 1) * t - Overshoot);
    public static float easeOutBack(float t) => (t - 1) * (t - 1) * ((Overshoot + 1) * (t - 1) + Overshoot) + 1;
    public static float easeInOutBack(float t) => Join(easeInBack, easeOutBack, t);
    public static float easeOutInBack(float t) => Join(easeOutBack, easeInBack, t);

    /// <summary>Joins two curves, each scaled to half the time and half the progress.</summary>
    private static float Join(EaseDelegate first, EaseDelegate second, float t) =>
        t <= 0.5f ? first(t * 2) * 0.5f : second(t * 2 - 1) * 0.5f + 0.5f;
}
