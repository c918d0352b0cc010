namespace Engine.Maths;

/// <summary>An immutable animation curve: a cubic Hermite spline through keyframes.</summary>
public sealed class Curve
{
    private readonly CurveKey[] keys;

    /// <summary>Creates a curve from keys in any order.</summary>
    public Curve(params CurveKey[] keys)
    {
        ArgumentNullException.ThrowIfNull(keys);
        this.keys = keys.OrderBy(key => key.Time).ToArray();
    }

    /// <summary>The number of keys.</summary>
    public int Count => keys.Length;

    /// <summary>The key at an index, sorted by time.</summary>
    public CurveKey this[int i] => keys[i];

    /// <summary>Evaluates the curve, clamping to the first and last key. A curve without keys returns 0.</summary>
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

/// <summary>A keyframe of a <see cref="Curve"/>, with its tangents.</summary>
/// <param name="Time">The key's time.</param>
/// <param name="Value">The curve's value at that time.</param>
/// <param name="In">The incoming slope; infinity makes a step.</param>
/// <param name="Out">The outgoing slope; infinity makes a step.</param>
public record struct CurveKey(float Time, float Value, float In = 0, float Out = 0)
{
    /// <summary>The key's time.</summary>
    public float Time = Time;
    /// <summary>The curve's value at that time.</summary>
    public float Value = Value;
    /// <summary>The incoming slope; infinity makes a step.</summary>
    public float In = In;
    /// <summary>The outgoing slope; infinity makes a step.</summary>
    public float Out = Out;
}
