/// <summary>A cubic Bézier curve whose control points are given as offsets from its end points.</summary>
public sealed class Bezier(Vector3 p0, Vector3 p1, Vector3 p2, Vector3 p3)
{
    private const float SameSquared = 1e-10f;

    /// <summary>The start point.</summary>
    public Vector3 p0 = p0;
    /// <summary>The first control point, relative to <see cref="p0"/>.</summary>
    public Vector3 p1 = p1;
    /// <summary>The second control point, relative to <see cref="p3"/>.</summary>
    public Vector3 p2 = p2;
    /// <summary>The end point.</summary>
    public Vector3 p3 = p3;

    // The cached polynomial coefficients, and the points that they were computed from.
    private Vector3 a, b, c, known0, known1, known2, known3;

    public Vector3 getPointAt(float t)
    {
        if (HasMoved(p0, known0) || HasMoved(p1, known1) || HasMoved(p2, known2) || HasMoved(p3, known3))
            Refresh();
        return a * (t * t * t) + b * (t * t) + c * t + p0;
    }

    private static bool HasMoved(Vector3 point, Vector3 known) => Vector3.DistanceSquared(point, known) >= SameSquared;

    private void Refresh()
    {
        c = 3 * p1;
        b = 3 * (p3 + p2 - p1 - p0) - c;
        a = p3 - p0 - c - b;
        known0 = p0;
        known1 = p1;
        known2 = p2;
        known3 = p3;
    }
}
