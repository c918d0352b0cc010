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

    /// <summary>Where the rays through the viewport's corners meet a horizontal plane or, towards the horizon and the sky, the far plane.</summary>
    public static Vector3[] GetCornersByRay(Camera theCamera, float height)
    {
        var corners = new Vector3[4];
        GetCornersByRay(theCamera, height, corners);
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

    internal static void GetCornersByRay(Camera camera, float height, Span<Vector3> corners)
    {
        for (int i = 0; i < 4; i++)
        {
            Ray ray = camera.PointRay(new(i % 2, 1 - i / 2));
            Vector3 end = ray.At(camera.Far / Vector3.Dot(ray.Direction, camera.Transform.Forward));
            corners[i] = ray.Origin.Y > height == end.Y > height ? end : GetPointAtHeight(ray, height);
        }
    }

    // The cast alone would saturate to int.MaxValue.
    private static int Truncate(float value) => float.IsPositiveInfinity(value) ? int.MinValue : (int)value;
}
