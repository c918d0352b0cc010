namespace Engine.Maths;

/// <summary>Converts between quaternions, Euler angles and look directions.</summary>
public static class Rotations
{
    private const float ToRadians = MathF.PI / 180, ToDegrees = 180 / MathF.PI;

    /// <summary>Creates a rotation from Euler angles in degrees, applied about z, then x, then y.</summary>
    public static Quaternion FromEuler(Vector3 degrees) =>
        Quaternion.CreateFromYawPitchRoll(degrees.Y * ToRadians, degrees.X * ToRadians, degrees.Z * ToRadians);

    /// <summary>Returns the Euler angles of a rotation in degrees, each in the range [0, 360).</summary>
    public static Vector3 ToEuler(Quaternion q)
    {
        q = Quaternion.Normalize(q);
        // The components of the rotated +z axis.
        float down = 2 * (q.W * q.X - q.Y * q.Z), right = 2 * (q.W * q.Y + q.X * q.Z), ahead = 1 - 2 * (q.X * q.X + q.Y * q.Y);
        float ground = MathF.Sqrt(right * right + ahead * ahead), x = MathF.Atan2(down, ground);
        // Gimbal lock: looking straight up or down, yaw and roll can't be separated, so roll is set to 0.
        return ground < 1e-4f
            ? new(ToWrappedDegrees(x), ToWrappedDegrees(2 * MathF.Atan2(q.Y, q.W)), 0)
            : new(ToWrappedDegrees(x), ToWrappedDegrees(MathF.Atan2(right, ahead)),
                ToWrappedDegrees(MathF.Atan2(2 * (q.W * q.Z + q.X * q.Y), 1 - 2 * (q.X * q.X + q.Z * q.Z))));
    }

    /// <summary>Creates a rotation that points +z along <paramref name="forward"/>, with +y as close to <paramref name="up"/> as possible.</summary>
    /// <remarks>A zero or non-finite direction returns the identity.</remarks>
    public static Quaternion Look(Vector3 forward, Vector3 up)
    {
        float length = forward.Length();
        if (!(length > 1e-12f) || float.IsInfinity(length))
            return Quaternion.Identity;

        Vector3 z = forward / length;
        Vector3 x = Vector3.Cross(up, z);
        if (!(x.LengthSquared() > 1e-12f))
            x = Vector3.Cross(MathF.Abs(z.Y) < 0.99f ? Vector3.UnitY : -Vector3.UnitZ * MathF.Sign(z.Y), z);
        x = Vector3.Normalize(x);
        Vector3 y = Vector3.Cross(z, x);
        return Quaternion.Normalize(Quaternion.CreateFromRotationMatrix(new Matrix4x4(
            x.X, x.Y, x.Z, 0, y.X, y.Y, y.Z, 0, z.X, z.Y, z.Z, 0, 0, 0, 0, 1)));
    }

    /// <summary>Normalizes a quaternion that would distort an object. One that is nearly a unit, or zero, is returned exactly as it is.</summary>
    internal static Quaternion ToUnit(Quaternion q)
    {
        float length = q.Length();
        return length > 0 && MathF.Abs(length - 1) > 0.00001f ? q * (1 / length) : q;
    }

    private static float ToWrappedDegrees(float radians)
    {
        float degrees = radians * ToDegrees;
        if (degrees < 0)
            degrees += 360;
        return degrees >= 360 ? 0 : degrees;
    }
}
