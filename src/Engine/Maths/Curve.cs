namespace Engine.Maths;

/// <summary>A smooth line through points: a number over time.</summary>
public sealed class Curve
{
    private readonly CurveKey[] keys;

    /// <summary>A curve through the given points, in any order.</summary>
    public Curve(params CurveKey[] keys)
    {
        ArgumentNullException.ThrowIfNull(keys);
        this.keys = keys.OrderBy(key => key.Time).ToArray();
    }

    /// <summary>How many points there are.</summary>
    public int Count => keys.Length;

    /// <summary>A point, in the order of time.</summary>
    public CurveKey this[int i] => keys[i];

    /// <summary>The value at a time: outside the points the first and last value go on, without points it is 0.</summary>
    public float At(float time)
    {
        if (keys.Length == 0)
            return 0;
        if (!(time > keys[0].Time))
            return keys[0].Value;
        if (time >= keys[^1].Time)
            return keys[^1].Value;

        int next = 1;
        while (keys[next].Time <= time)
            next++;
        CurveKey from = keys[next - 1], to = keys[next];
        if (float.IsInfinity(from.Out) || float.IsInfinity(to.In))
            return from.Value;

        float length = to.Time - from.Time, t = (time - from.Time) / length, t2 = t * t, t3 = t2 * t;
        return (2 * t3 - 3 * t2 + 1) * from.Value + (t3 - 2 * t2 + t) * length * from.Out
            + (3 * t2 - 2 * t3) * to.Value + (t3 - t2) * length * to.In;
    }
}

/// <summary>A point of a curve, with its slopes before and after it.</summary>
/// <param name="Time">When.</param>
/// <param name="Value">The value there.</param>
/// <param name="In">The slope before the point; infinite: the value jumps.</param>
/// <param name="Out">The slope after it.</param>
public record struct CurveKey(float Time, float Value, float In = 0, float Out = 0)
{
    /// <summary>When.</summary>
    public float Time = Time;
    /// <summary>The value there.</summary>
    public float Value = Value;
    /// <summary>The slope before the point.</summary>
    public float In = In;
    /// <summary>The slope after the point.</summary>
    public float Out = Out;
}
