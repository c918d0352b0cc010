using System.Globalization;

/// <summary>Distances, angles, comparisons and plane geometry. The ground plane is x and z.</summary>
public static class MathfUtils
{
    public const float MIN_DIS = 0.01f;
    public const float EPSILON = 0.000001f;
    public const float FLOAT_THRESHHOLD = 0.0001f;

    public static float fastApproxDistance(float p1x, float p1y, float p2x, float p2y) => fastApproxDeltaDistance(p1x - p2x, p1y - p2y);

    public static float fastApproxDistance(float p1x, float p1y, float p1z, float p2x, float p2y, float p2z) =>
        fastApproxDeltaDistance(p1x - p2x, p1y - p2y, p1z - p2z);

    /// <summary>Approximates a length without a square root, to within about 8 per cent.</summary>
    public static float fastApproxDeltaDistance(float deltax, float deltay)
    {
        float a = MathF.Abs(deltax), b = MathF.Abs(deltay);
        return MathF.Max(a, b) + 0.42f * MathF.Min(a, b);
    }

    public static float fastApproxDeltaDistance(float deltax, float deltay, float deltaz) =>
        fastApproxDeltaDistance(fastApproxDeltaDistance(deltax, deltay), deltaz);

    /// <summary>Wraps an angle in degrees to [0, 360).</summary>
    public static float RegularAngle(float angle)
    {
        angle %= 360;
        if (angle < 0)
            angle += 360;
        // 360 plus a tiny negative angle rounds to 360.
        return angle >= 360 ? 0 : angle;
    }

    public static bool Approximately(float f1, float f2) => MathF.Abs(f1 - f2) < EPSILON;

    public static bool Approximately(double f1, double f2) => Math.Abs(f1 - f2) < FLOAT_THRESHHOLD;

    public static float GetDistance(Vector3 pos1, Vector3 pos2) => Vector3.Distance(pos1, pos2);

    public static float GetSqrtDistance(Vector3 pos1, Vector3 pos2) => Vector3.DistanceSquared(pos1, pos2);

    public static float GetSqrtDistanceNoY(Vector3 pos1, Vector3 pos2) => GetXZSqrtDistance(pos1, pos2);

    public static float GetXZSqrtDistance(Vector3 pos1, Vector3 pos2)
    {
        float x = pos1.X - pos2.X, z = pos1.Z - pos2.Z;
        return x * x + z * z;
    }

    public static float GetDistanceEx(Vector3 pos1, Vector3 pos2) => MathF.Max(MathF.Abs(pos1.X - pos2.X), MathF.Abs(pos1.Z - pos2.Z));

    public static bool IsXZEqual(Vector3 pos1, Vector3 pos2) => GetDistanceEx(pos1, pos2) < FLOAT_THRESHHOLD;

    public static bool IsEqualEx(Vector3 pos1, Vector3 pos2) => MathGUtils.Vector3Equal(pos1, pos2);

    /// <summary>Parses "[1.5,2,3]"; invalid components are 0.</summary>
    public static Vector3 ConvertToVector3(string? value)
    {
        string[] parts = (value ?? "").Split('[', ',', ']');
        return parts.Length > 3 ? new Vector3(Number(parts[1]), Number(parts[2]), Number(parts[3])) : default;

        static float Number(string part) =>
            float.TryParse(part, NumberStyles.Float | NumberStyles.AllowThousands, CultureInfo.InvariantCulture, out float number) ? number : 0;
    }

    public static bool IsApproximatelyEqualTo(double initialValue, double value) => IsApproximatelyEqualTo(initialValue, value, 0.00001);

    public static bool IsApproximatelyEqualTo(double initialValue, double value, double maximumDifferenceAllowed) =>
        Math.Abs(initialValue - value) < maximumDifferenceAllowed;

    /// <summary>Whether a point lies inside a polygon.</summary>
    public static bool ContainsPoint(IReadOnlyList<Vector2>? polyPoints, Vector2 p)
    {
        bool inside = false;
        int count = polyPoints?.Count ?? 0;
        for (int i = 0, j = count - 1; i < count; j = i++)
        {
            Vector2 a = polyPoints![i], b = polyPoints[j];
            if ((a.Y <= p.Y) != (b.Y <= p.Y) && p.X < a.X + (p.Y - a.Y) * (b.X - a.X) / (b.Y - a.Y))
                inside = !inside;
        }

        return inside;
    }

    public static float Cross(Vector2 a, Vector2 b) => a.X * b.Y - a.Y * b.X;

    /// <summary>Whether a point lies in the segment's axis-aligned bounding box, border included.</summary>
    public static bool PointAtLine(Vector2 point, Vector2 p1, Vector2 p2) =>
        point.X >= MathF.Min(p1.X, p2.X) && point.X <= MathF.Max(p1.X, p2.X) &&
        point.Y >= MathF.Min(p1.Y, p2.Y) && point.Y <= MathF.Max(p1.Y, p2.Y);

    /// <summary>
    /// Intersects the segments ab and cd. Returns 0 for no intersection and 1 when they cross.
    /// With <paramref name="checkParallel"/>, collinear segments return 2 when an end of cd lies on ab, or 3 when an end of ab lies on cd.
    /// </summary>
    public static int SegmentsInterPoint(Vector2 a, Vector2 b, Vector2 c, Vector2 d, ref Vector2 IntrPos, bool checkParallel = false)
    {
        Vector2 ab = b - a, cd = d - c;
        float cSide = Cross(ab, c - a), dSide = Cross(ab, d - a);
        float aSide = Cross(cd, a - c), bSide = Cross(cd, b - c);
        if (cSide * dSide < 0)
        {
            if (aSide * bSide < 0)
            {
                IntrPos = a + ab * (Cross(c - a, cd) / Cross(ab, cd));
                return 1;
            }
        }
        else if (!checkParallel || cSide != 0 || dSide != 0)
        {
            return 0;
        }
        else if (PointAtLine(c, a, b) || PointAtLine(d, a, b))
        {
            IntrPos = PointAtLine(c, a, b) ? c : d;
            return 2;
        }

        if (!checkParallel || aSide != 0 || bSide != 0 || !PointAtLine(a, c, d) && !PointAtLine(b, c, d))
            return 0;
        IntrPos = PointAtLine(a, c, d) ? a : b;
        return 3;
    }
}
