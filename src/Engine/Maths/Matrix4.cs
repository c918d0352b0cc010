using System.Runtime.CompilerServices;

namespace Engine.Maths;

/// <summary>A 4x4 matrix for column vectors, indexed m[row, column], with the translation in the last column.</summary>
public struct Matrix4 : IEquatable<Matrix4>
{
    // Stored transposed, because System.Numerics uses row vectors: rows[i, j] is this matrix's [j, i].
    private Matrix4x4 rows;

    private Matrix4(Matrix4x4 rows) => this.rows = rows;

    /// <summary>The identity matrix.</summary>
    public static Matrix4 Identity => new(Matrix4x4.Identity);

    /// <summary>The element at a row and column.</summary>
    public float this[int row, int column]
    {
        readonly get => rows[column, row];
        set => rows[column, row] = value;
    }

    /// <summary>The inverse, or the zero matrix if this one is singular.</summary>
    public readonly Matrix4 Inverse => Matrix4x4.Invert(rows, out var inverse) ? new(inverse) : default;

    /// <summary>The translation.</summary>
    public readonly Vector3 Position => rows.Translation;

    /// <summary>The lengths of the three axes; the first is negative in a mirrored matrix.</summary>
    public readonly Vector3 Scale
    {
        get
        {
            Vector3 x = Axis(0), y = Axis(1), z = Axis(2);
            float mirror = Vector3.Dot(Vector3.Cross(x, y), z) < 0 ? -1 : 1;
            return new(x.Length() * mirror, y.Length(), z.Length());
        }
    }

    /// <summary>The rotation, with the scale removed.</summary>
    public readonly Quaternion Rotation
    {
        get
        {
            Vector3 x = Axis(0), y = Axis(1), z = Axis(2);
            return Rotations.Look(z == default ? Vector3.Cross(x, y) : z, y == default ? Vector3.Cross(z, x) : y);
        }
    }

    /// <summary>Creates a matrix that scales, then rotates, then translates.</summary>
    public static Matrix4 Place(Vector3 position, Quaternion rotation, Vector3 scale)
    {
        Matrix4x4 m = Matrix4x4.CreateFromQuaternion(rotation);
        m.M11 *= scale.X; m.M12 *= scale.X; m.M13 *= scale.X;
        m.M21 *= scale.Y; m.M22 *= scale.Y; m.M23 *= scale.Y;
        m.M31 *= scale.Z; m.M32 *= scale.Z; m.M33 *= scale.Z;
        m.Translation = position;
        return new(m);
    }

    /// <summary>The inverse of <see cref="Place"/>, which is more exact than that of the finished matrix. An axis with a scale of 0 stays at 0.</summary>
    internal static Matrix4 InverseOfPlace(Vector3 position, Quaternion rotation, Vector3 scale)
    {
        Vector3 inverse = Vector3.ConditionalSelect(Vector3.Equals(scale, default), default, Vector3.One / scale);
        return Place(default, Quaternion.Identity, inverse) * Place(default, Quaternion.Inverse(rotation), Vector3.One)
            * Place(-position, Quaternion.Identity, Vector3.One);
    }

    /// <summary>Creates a rotation matrix that points +z along a direction.</summary>
    public static Matrix4 LookAlong(Vector3 direction, Vector3 up) => Place(default, Rotations.Look(direction, up), Vector3.One);

    /// <summary>Multiplies two matrices; the result applies <paramref name="b"/> first, then <paramref name="a"/>.</summary>
    public static Matrix4 operator *(Matrix4 a, Matrix4 b) => new(b.rows * a.rows);

    /// <summary>Whether all elements are exactly equal.</summary>
    public static bool operator ==(Matrix4 a, Matrix4 b) => a.rows == b.rows;

    /// <summary>Whether any element differs.</summary>
    public static bool operator !=(Matrix4 a, Matrix4 b) => a.rows != b.rows;

    /// <summary>Transforms a point, including the perspective divide.</summary>
    public readonly Vector3 Point(Vector3 p)
    {
        Vector4 v = Vector4.Transform(new Vector4(p, 1), rows);
        return v.W is 1 or 0 ? new(v.X, v.Y, v.Z) : new Vector3(v.X, v.Y, v.Z) / v.W;
    }

    /// <summary>Extracts the six frustum planes of a view-projection matrix, normals pointing inwards: left, right, bottom, top, near, far.</summary>
    public readonly void FrustumPlanes(Span<Plane> six)
    {
        Vector4 x = Row(0), y = Row(1), z = Row(2), w = Row(3);
        six[0] = Side(w + x);
        six[1] = Side(w - x);
        six[2] = Side(w + y);
        six[3] = Side(w - y);
        six[4] = Side(w + z);
        six[5] = Side(w - z);
    }

    /// <inheritdoc/>
    public readonly bool Equals(Matrix4 other) => rows.Equals(other.rows);

    /// <inheritdoc/>
    public override readonly bool Equals(object? obj) => obj is Matrix4 other && Equals(other);

    /// <inheritdoc/>
    public override readonly int GetHashCode() => rows.GetHashCode();

    /// <summary>The underlying storage. Its memory layout is column-major, as OpenGL expects.</summary>
    [UnscopedRef]
    internal readonly ref readonly Matrix4x4 Columns => ref rows;

    /// <summary>Converts from a System.Numerics matrix, which uses row vectors.</summary>
    internal static Matrix4 FromRowVectors(in Matrix4x4 m) => new(m);

    /// <summary>Transforms a vector by the rotation and scale only, ignoring the translation.</summary>
    internal readonly Vector3 TransformVector(Vector3 direction) => Vector3.TransformNormal(direction, rows);

    /// <summary>Whether the axes lie nearly in a plane, so that rounding errors would dominate the inverse.</summary>
    internal readonly bool IsFlat
    {
        get
        {
            Vector3 x = Axis(0), y = Axis(1), z = Axis(2);
            float volume = MathF.Abs(Vector3.Dot(Vector3.Cross(x, y), z));
            return !(volume > 0.00001f * x.Length() * y.Length() * z.Length());
        }
    }

    /// <summary>The inverse for points in the local xy plane, which exists even if z has a scale of 0. The zero matrix if there is none.</summary>
    internal readonly Matrix4 InverseInPlane
    {
        get
        {
            Vector3 normal = Vector3.Normalize(Vector3.Cross(Axis(0), Axis(1)));
            Matrix4x4 upright = rows with { M31 = normal.X, M32 = normal.Y, M33 = normal.Z };
            return Numbers.IsFinite(normal) && Matrix4x4.Invert(upright, out var inverse) ? new(inverse) : default;
        }
    }

    private readonly Vector3 Axis(int i) => new(rows[i, 0], rows[i, 1], rows[i, 2]);

    private readonly Vector4 Row(int i) => new(rows[0, i], rows[1, i], rows[2, i], rows[3, i]);

    [MethodImpl(MethodImplOptions.AggressiveInlining)]
    private static Plane Side(Vector4 v) => Plane.Normalize(new Plane(v));
}
