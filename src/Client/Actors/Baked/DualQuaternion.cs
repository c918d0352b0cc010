/// <summary>A rigid transform as a rotation and a dual part. Its eight numbers fill the two texels of a baked bone.</summary>
public struct DualQuaternion(Quaternion real, Quaternion dual) : IEquatable<DualQuaternion>
{
    public Quaternion real = real;
    public Quaternion dual = dual;

    public DualQuaternion(Quaternion rotation) : this(rotation, default(Quaternion)) { }

    public DualQuaternion(Vector3 position) : this(Quaternion.Identity, new Quaternion(position, 0) * 0.5f) { }

    /// <summary>Rotates, then translates. The position enters with a fourth component of 1, so the two parts are not orthogonal.</summary>
    public DualQuaternion(Quaternion rotation, Vector3 position) : this(rotation, new Quaternion(position, 1) * rotation * 0.5f) { }

    public static DualQuaternion identity => new(Quaternion.Identity, Vector3.Zero);

    public Quaternion rotation
    {
        readonly get => real;
        set => real = value;
    }

    public Vector3 translate
    {
        readonly get => (dual * 2 * Quaternion.Inverse(real)).AsVector4().AsVector3();
        set => dual = new Quaternion(value, 0) * real * 0.5f;
    }

    public readonly DualQuaternion normalize => Normalize(this);

    public readonly DualQuaternion inverse => Inverse(this);

    /// <summary>Applies the right transform first.</summary>
    public static DualQuaternion operator *(DualQuaternion dq1, DualQuaternion dq2) =>
        Normalize(new(dq1.real * dq2.real, dq1.dual * dq2.real + dq1.real * dq2.dual));

    public static Vector3 operator *(DualQuaternion dq, Vector3 position) => Vector3.Transform(position, dq.real) + dq.translate;

    public static bool operator ==(DualQuaternion a, DualQuaternion b) => a.Equals(b);

    public static bool operator !=(DualQuaternion a, DualQuaternion b) => !a.Equals(b);

    /// <summary>Divides both parts by the length of the real part.</summary>
    public static DualQuaternion Normalize(DualQuaternion dq)
    {
        float scale = 1 / dq.real.Length();
        return new(dq.real * scale, dq.dual * scale);
    }

    public static DualQuaternion Inverse(DualQuaternion dq)
    {
        float dot = Quaternion.Dot(dq.real, dq.dual);
        Quaternion dual = Quaternion.Conjugate(dq.dual * dq.real.LengthSquared() - dq.real * (2 * dot));
        return Normalize(new(Quaternion.Inverse(dq.real), dual));
    }

    public readonly Matrix4 ToMatrix() => Matrix4.Place(translate, real, Vector3.One);

    /// <summary>Compares all eight components exactly; NaN equals NaN.</summary>
    public readonly bool Equals(DualQuaternion other) => real.Equals(other.real) && dual.Equals(other.dual);

    public override readonly bool Equals(object? obj) => obj is DualQuaternion other && Equals(other);

    public override readonly int GetHashCode() => HashCode.Combine(real, dual);

    public override readonly string ToString() => $"real : {TextForm.Of(real, "F5")}, dual : {TextForm.Of(dual, "F5")}";
}
