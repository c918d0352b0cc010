using Engine.Rendering;

namespace SceneOrnament.TileRenderer;

/// <summary>Tile geometry. Corners always come in the order top left, top right, bottom left, bottom right.</summary>
public static class TileUtils
{
    private const float DegreesToRadians = 0.017453292f, HorizontalRaySlope = 0.0001f;

    /// <summary>Rounds toward zero, so column and row 0 are twice as wide as the others.</summary>
    public static Int2 WorldPosToTileIdx(Vector3 pos, int tileSize) => new(Truncate(pos.X) / tileSize, Truncate(pos.Z) / tileSize);

    /// <summary>The corners of a tile on y = 0.</summary>
    public static Vector3[] GetCorners(Int2 tileIdx, int tileSize) => GetCorners(new IntRect(tileIdx.X, tileIdx.Y, 1, 1), tileSize);

    /// <summary>The corners of a rectangle of tiles on y = 0.</summary>
    public static Vector3[] GetCorners(IntRect viewGridRect, int tileSize)
    {
        float x0 = viewGridRect.X * tileSize, x1 = (viewGridRect.X + viewGridRect.Width) * tileSize;
        float z0 = viewGridRect.Y * tileSize, z1 = (viewGridRect.Y + viewGridRect.Height) * tileSize;
        return [new(x0, 0, z1), new(x1, 0, z1), new(x0, 0, z0), new(x1, 0, z0)];
    }

    /// <summary>Where the ray's line meets a horizontal plane: behind the origin when the ray points away, far ahead when it is horizontal.</summary>
    public static Vector3 GetPointAtHeight(Ray ray, float height)
    {
        float descent = ray.Direction.Y == 0 ? HorizontalRaySlope : -ray.Direction.Y;
        return ray.At((ray.Origin.Y - height) / descent);
    }

    /// <summary>Where the rays through the viewport's corners meet a horizontal plane.</summary>
    public static Vector3[] GetCornersByRay(Camera theCamera, float height)
    {
        var corners = new Vector3[4];
        for (int i = 0; i < 4; i++)
            corners[i] = GetPointAtHeight(CornerRay(theCamera, i), height);
        return corners;
    }

    /// <summary>A rectangle in front of the camera. The aspect ratio stretches it along the camera's up axis, not its right axis.</summary>
    public static Vector3[] GetCornersByDistance(Camera theCamera, float distance)
    {
        float halfSize = distance * MathF.Tan(theCamera.FieldOfView * 0.5f * DegreesToRadians);
        Vector3 center = theCamera.Transform.Position + theCamera.Transform.Forward * distance;
        Vector3 right = theCamera.Transform.Right * halfSize, up = theCamera.Transform.Up * (halfSize * theCamera.Aspect);
        return [center - right + up, center + right + up, center - right - up, center + right - up];
    }

    /// <summary>True when the point is strictly on the inner side of every plane; NaN is outside.</summary>
    public static bool IsPointInFrustum(Vector3 pos, Plane[] planes)
    {
        foreach (Plane plane in planes)
        {
            if (!(Plane.DotCoordinate(plane, pos) > 0))
                return false;
        }

        return true;
    }

    /// <summary>
    /// Returns the bounds of the ground in view: those of <see cref="GetCornersByRay"/> or, when the far plane ends the view before the ground
    /// does, those of the whole frustum.
    /// </summary>
    internal static (Vector3 Min, Vector3 Max) GetGroundInView(Camera camera, float height)
    {
        Span<Vector3> points = stackalloc Vector3[12];
        bool reachesFar = false;
        for (int i = 0; i < 4; i++)
        {
            Ray ray = CornerRay(camera, i);
            Vector3 end = ray.At(camera.Far / Vector3.Dot(ray.Direction, camera.Transform.Forward));
            (points[i], points[4 + i], points[8 + i]) = (GetPointAtHeight(ray, height), ray.Origin, end);
            reachesFar |= (ray.Origin.Y > height) == (end.Y > height);
        }

        Vector3 min = new(float.MaxValue), max = -min;
        foreach (Vector3 point in reachesFar ? points[4..] : points[..4])
            (min, max) = (Vector3.Min(min, point), Vector3.Max(max, point));
        return (min, max);
    }

    private static Ray CornerRay(Camera camera, int corner) => camera.PointRay(new(corner % 2, 1 - corner / 2));

    // The cast alone would saturate to int.MaxValue.
    private static int Truncate(float value) => float.IsPositiveInfinity(value) ? int.MinValue : (int)value;
}
