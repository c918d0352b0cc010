using Engine.Scene;

public static class QuaternionExtension
{
    public static Quaternion Add(this Quaternion q1, Quaternion q2) => q1 + q2;

    public static Quaternion Multiply(this Quaternion q, float s) => q * s;

    public static Quaternion Normalize(this Quaternion q) => Quaternion.Normalize(q);

    /// <summary>The transform's world pose. Scale is ignored at every level.</summary>
    public static DualQuaternion GetLocalToWorldDQ(this Transform transform)
    {
        DualQuaternion local = new DualQuaternion(transform.LocalPosition) * new DualQuaternion(transform.LocalRotation);
        return transform.Parent is { } parent ? parent.GetLocalToWorldDQ() * local : local;
    }

    public static DualQuaternion GetWorldToLocalDQ(this Transform transform) => transform.GetLocalToWorldDQ().inverse;

    /// <summary>The rotation and translation of a matrix without scale.</summary>
    public static DualQuaternion DualQuaternionFromMatrix4x4(Matrix4 m)
    {
        var rotation = new Quaternion(
            Component(1 + m[0, 0] - m[1, 1] - m[2, 2], m[2, 1] - m[1, 2]),
            Component(1 - m[0, 0] + m[1, 1] - m[2, 2], m[0, 2] - m[2, 0]),
            Component(1 - m[0, 0] - m[1, 1] + m[2, 2], m[1, 0] - m[0, 1]),
            Component(1 + m[0, 0] + m[1, 1] + m[2, 2], 1));
        return new DualQuaternion(rotation.LengthSquared() == 0 ? Quaternion.Identity : rotation.Normalize()) { translate = m.Position };

        static float Component(float square, float sign) => MathF.Sqrt(Math.Max(0, square)) * (sign < 0 ? -0.5f : 0.5f);
    }
}
