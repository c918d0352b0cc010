using Engine.Rendering;

namespace ShadowCache;

/// <summary>
/// The view's footprint on a horizontal slab, and the slightly larger volume that the shadow map covers. Both have eight corners:
/// 0 bottom left, 1 top left, 2 bottom right and 3 top right of the view on the slab's top, then 4 to 7 likewise on its bottom.
/// </summary>
internal sealed class ShadowVolume(float baseHeight, float thickness)
{
    // How much larger than the footprint the volume is fitted: the room in which the view can move without a refit.
    private const float Margin = 1.1f;
    private const float SteepPitch = 60;

    private readonly Plane top = new(Vector3.UnitY, -(baseHeight + thickness));
    private readonly Plane bottom = new(Vector3.UnitY, -baseHeight);
    private readonly Vector3[] footprint = new Vector3[8];
    private readonly Vector3[] fitted = new Vector3[8];
    private float maxAreaRatio = 2;

    public ReadOnlySpan<Vector3> Corners => fitted;

    /// <summary>Casts the view's corner rays. The footprint ends after <paramref name="maxDistance"/>, on the way to the horizon too.</summary>
    public void UpdateFootprint(Camera view, float maxDistance)
    {
        Vector3 position = view.Transform.Position;
        // A view from high above shows more ground without coming near the horizon.
        maxDistance = Math.Max(maxDistance, 4 * (position.Y - baseHeight));
        bool looksDown = CornerRay(view, 1).Hits(bottom, out float reach) && reach <= maxDistance;
        for (int corner = 0; corner < 4; corner++)
        {
            Ray ray = CornerRay(view, corner);
            footprint[corner] = looksDown && ray.Hits(top, out float distance) ? ray.At(distance) : position;
            bool isUpper = corner % 2 == 1;
            if (isUpper && !looksDown)
                footprint[4 + corner] = footprint[3 + corner] + Unit(ray.Direction with { Y = 0 }) * maxDistance;
            else if (ray.Hits(bottom, out distance))
                footprint[4 + corner] = ray.At(distance);
        }
    }

    /// <summary>Fits a symmetric trapezoid around the footprint on the slab's bottom and raises it along the view rays.</summary>
    public void Fit(float pitch, float height)
    {
        Vector3[] t = footprint;
        // At a shallow pitch the lower rays hit the slab's top much nearer to the camera than its bottom, so the near edge starts there.
        Vector3 nearLeft = pitch > SteepPitch ? t[4] : t[0] with { Y = t[4].Y };
        Vector3 nearRight = pitch > SteepPitch ? t[6] : t[2] with { Y = t[6].Y };
        Vector3 near = (nearLeft + nearRight) / 2, far = (t[5] + t[7]) / 2, center = (near + far) / 2;
        Vector3 ahead = Unit(center - near) * (Vector3.Distance(far, near) / 2);
        float farWidth = Vector3.Distance(t[5], t[7]);
        Vector3 side = Unit(Vector3.Cross(Vector3.UnitY, ahead)) * (farWidth / 2);
        Vector3 nearSide = side * (Vector3.Distance(t[4], t[6]) / farWidth);

        fitted[4] = center + (-nearSide - ahead) * Margin;
        fitted[5] = center + (ahead - side) * Margin;
        fitted[6] = center + (nearSide - ahead) * Margin;
        fitted[7] = center + (ahead + side) * Margin;
        for (int i = 0; i < 4; i++)
        {
            Vector3 upwards = Unit(t[i] - t[i + 4]);
            fitted[i] = fitted[i + 4] + upwards * (height / upwards.Y);
        }

        maxAreaRatio = 1.05f * Area(fitted) / Area(footprint);
    }

    /// <summary>Whether the footprint has left the fitted trapezoid, or has shrunk so far that the map is wasted.</summary>
    public bool IsOutOfBounds()
    {
        foreach (Vector3 point in footprint)
        {
            Vector3 a = fitted[5] - point, b = fitted[4] - point, c = fitted[6] - point, d = fitted[7] - point;
            bool isInFirst = Cross(a, b) * Cross(b, c) >= 0 && Cross(b, c) * Cross(c, a) >= 0;
            bool isInSecond = Cross(d, a) * Cross(c, d) >= 0 && Cross(d, a) * Cross(a, c) >= 0;
            if (isInFirst == isInSecond)
                return true;
        }

        return Vector3.Distance(fitted[4], fitted[5]) * Vector3.Distance(fitted[4], fitted[6]) / Area(footprint) > maxAreaRatio;
    }

    /// <summary>The ray through a corner of the view or, when the view is banked, of the upright rectangle around it.</summary>
    private static Ray CornerRay(Camera view, int corner)
    {
        (float sin, float cos) = MathF.SinCos(view.Transform.Angles.Z * MathF.PI / 180);
        float x = view.Aspect * MathF.Abs(cos) + MathF.Abs(sin), y = MathF.Abs(cos) + view.Aspect * MathF.Abs(sin);
        (x, y) = (corner / 2 == 0 ? -x : x, corner % 2 == 0 ? -y : y);
        return view.PointRay(new(0.5f + (x * cos + y * sin) / view.Aspect / 2, 0.5f + (y * cos - x * sin) / 2));
    }

    private static float Area(Vector3[] corners) =>
        (Vector3.Distance(corners[5], corners[7]) + Vector3.Distance(corners[4], corners[6]))
        * Vector3.Distance((corners[5] + corners[7]) / 2, (corners[4] + corners[6]) / 2) / 2;

    private static float Cross(Vector3 u, Vector3 w) => u.X * w.Z - u.Z * w.X;

    private static Vector3 Unit(Vector3 v) => v.Length() > 1e-5f ? Vector3.Normalize(v) : Vector3.Zero;
}
