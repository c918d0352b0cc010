using Engine.Rendering;

/// <summary>Box maths. Corners 0 to 3 run (x0, y0), (x1, y0), (x1, y1), (x0, y1) at the minimum z; 4 to 7 likewise at the maximum z.</summary>
public static class ShadowUtilties
{
    public static void GetObjectAABB(Box bounds, Vector3[] corners) => SetBox(bounds.Min, bounds.Max, corners);

    /// <summary>Replaces world corners with those of the box that encloses them in the light's local space, scale included.</summary>
    public static void TransformTOLightSpace(Light light, ref Vector3[] corners, ref Vector3 min, ref Vector3 max, ref Vector3 size)
    {
        min = new(float.MaxValue);
        max = new(float.MinValue);
        Matrix4 toLight = light.Transform.WorldToLocal;
        foreach (Vector3 corner in corners)
        {
            Vector3 inLight = toLight.Point(corner);
            min = Vector3.Min(min, inLight);
            max = Vector3.Max(max, inLight);
        }

        size = max - min;
        SetBox(min, max, corners);
    }

    /// <summary>The world corners of a perspective camera's frustum between its near plane and the distance <paramref name="clip"/>.</summary>
    public static void GetViewFrustum(Camera camera, float clip, Vector3[] viewcorner)
    {
        float tangent = MathF.Tan(float.DegreesToRadians(camera.FieldOfView * 0.5f));
        Vector3 slope = new(camera.Aspect * tangent, tangent, 1);
        SetBox(new(-slope.X, -slope.Y, 1), slope, viewcorner);
        for (int i = 0; i < 8; i++)
            viewcorner[i] = camera.Transform.Position + Vector3.Transform(viewcorner[i] * (i < 4 ? camera.Near : clip), camera.Transform.Rotation);
    }

    public static void SetCorners(int index, float x, float y, float z, Vector3[] corners) => corners[index] = new(x, y, z);

    private static void SetBox(Vector3 min, Vector3 max, Vector3[] corners)
    {
        for (int i = 0; i < 8; i++)
            SetCorners(i, i % 4 is 1 or 2 ? max.X : min.X, i % 4 >= 2 ? max.Y : min.Y, i >= 4 ? max.Z : min.Z, corners);
    }
}
