namespace Engine.Animation;

/// <summary>glTF is right-handed and the engine is left-handed, so everything is mirrored along x.</summary>
internal static class GltfSpace
{
    public static Vector3 ToEngine(Vector3 v) => new(-v.X, v.Y, v.Z);

    public static Quaternion ToEngine(Quaternion q) => new(q.X, -q.Y, -q.Z, q.W);

    public static Matrix4 ToEngine(Matrix4x4 m) =>
        Matrix4.FromRowVectors(m with { M12 = -m.M12, M13 = -m.M13, M14 = -m.M14, M21 = -m.M21, M31 = -m.M31, M41 = -m.M41 });
}
