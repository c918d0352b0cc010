using Engine.Physics;
using Engine.Scene;

/// <summary>Ground-plane directions, terrain height, approximate comparisons and Bézier curves.</summary>
public static class MathGUtils
{
    private const float Tolerance = 0.0001f;
    private const float ScalarTolerance = 0.01f;

    public static Vector3 RadianToVector3(float radian) => new(MathF.Sin(radian), 0, MathF.Cos(radian));

    /// <summary>The angle from the x axis towards z, in radians from 0 to 2π.</summary>
    public static float Vector3ToAngle(Vector3 v)
    {
        float angle = MathF.Atan2(v.Z, v.X);
        // -0 and tiny negative angles would otherwise become a full turn or stay negative.
        angle = angle < 0 ? angle + MathF.Tau : angle;
        return angle < MathF.Tau ? MathF.Abs(angle) : 0;
    }

    /// <summary>The terrain height at a position, or the position's own y where there is no terrain.</summary>
    public static float ComputePosHeight(Vector3 pos)
    {
        var terrain = new LayerSet(1 << LayerUtils.TerrainLayer);
        return Space3D.Cast(new Vector3(pos.X, 1000, pos.Z), -Vector3.UnitY, 2000, terrain, out Hit hit) ? hit.Point.Y : pos.Y;
    }

    public static bool Vector3Equal(Vector3 src, Vector3 dest) => IsVectorEqualZero(src - dest);

    public static bool Vector3EqualRejectY(Vector3 src, Vector3 dest) => IsVectorEqualZeroRejectY(src - dest);

    public static bool floatEqual(float src, float dest) => MathF.Abs(src - dest) <= ScalarTolerance;

    public static bool doubleEqual(double src, double dest) => Math.Abs(src - dest) <= ScalarTolerance;

    public static bool IsVectorEqualZero(Vector3 pos) => IsVectorEqualZeroRejectY(pos) && MathF.Abs(pos.Y) <= Tolerance;

    public static bool IsVectorEqualZeroRejectY(Vector3 pos) => MathF.Abs(pos.X) <= Tolerance && MathF.Abs(pos.Z) <= Tolerance;

    /// <summary>Appends <paramref name="segmentNum"/> + 1 points of a quadratic Bézier curve.</summary>
    public static void GetBeizerList(Vector3 startPoint, Vector3 controlPoint, Vector3 endPoint, int segmentNum, ref List<Vector3> list)
    {
        for (int i = 0; i < segmentNum; i++)
            list.Add(CalculateCubicBezierPoint(i / (float)segmentNum, startPoint, controlPoint, endPoint));
        list.Add(endPoint);
    }

    internal static Vector3 CalculateCubicBezierPoint(float t, Vector3 p0, Vector3 p1, Vector3 p2)
    {
        float rest = 1 - t;
        return rest * rest * p0 + 2 * rest * t * p1 + t * t * p2;
    }
}
