namespace Tovin.Extension;

/// <summary>The curves of audio fades. The numbers are stored in content and differ from those of the UI tweens.</summary>
public enum Ease
{
    Linear,
    InQuad,
    InCubic,
    InQuart,
    InQuint,
    InSine,
    InCirc,
    OutQuad,
    OutCubic,
    OutQuart,
    OutQuint,
    OutSine,
    OutCirc,
    InOutQuad,
    InOutCubic,
    InOutQuart,
    InOutQuint,
    InOutSine,
    InOutCirc,
}

public static class EaseExtension
{
    private static readonly Dictionary<Ease, Func<float, float>> curves = [];

    /// <summary>Evaluates the curve at <paramref name="t"/> (0 to 1), without clamping. An unknown curve gives 0.</summary>
    public static float SetEase(this float t, Ease ease) => ease switch
    {
        Ease.Linear => t,
        >= Ease.InQuad and <= Ease.InQuint => Power(t, 2 + (ease - Ease.InQuad)),
        >= Ease.OutQuad and <= Ease.OutQuint => 1 - Power(1 - t, 2 + (ease - Ease.OutQuad)),
        >= Ease.InOutQuad and <= Ease.InOutQuint => InOutPower(t, 2 + (ease - Ease.InOutQuad)),
        Ease.InSine => 1 - MathF.Cos(t * MathF.PI / 2),
        Ease.OutSine => MathF.Sin(t * MathF.PI / 2),
        Ease.InOutSine => -(MathF.Cos(MathF.PI * t) - 1) / 2,
        Ease.InCirc => 1 - Circle(t),
        Ease.OutCirc => Circle(t - 1),
        Ease.InOutCirc => t < 0.5f ? (1 - Circle(2 * t)) / 2 : (Circle(2 - 2 * t) + 1) / 2,
        _ => 0,
    };

    /// <summary>Interpolates along the curve. The progress is clamped first: past 1 the curves turn back or become NaN.</summary>
    internal static float Interpolate(this Ease ease, float from, float to, float progress) =>
        float.Lerp(from, to, Math.Clamp(Math.Clamp(progress, 0, 1).SetEase(ease), 0, 1));

    /// <summary>The curve as a function of the progress, for the audio thread. Always the same delegate for an ease.</summary>
    internal static Func<float, float> Curve(this Ease ease)
    {
        if (!curves.TryGetValue(ease, out Func<float, float>? curve))
            curves.Add(ease, curve = progress => ease.Interpolate(0, 1, progress));
        return curve;
    }

    private static float Circle(float x) => MathF.Sqrt(1 - x * x);

    private static float InOutPower(float t, int power) => t < 0.5f ? Power(2 * t, power) / 2 : 1 - Power(2 - 2 * t, power) / 2;

    private static float Power(float x, int power)
    {
        float result = x;
        for (int i = 1; i < power; i++)
            result *= x;
        return result;
    }
}
