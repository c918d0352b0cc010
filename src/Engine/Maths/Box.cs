namespace Engine.Maths;

/// <summary>An axis-aligned bounding box.</summary>
/// <param name="Center">The centre point.</param>
/// <param name="Extents">Half the size along each axis.</param>
public record struct Box(Vector3 Center, Vector3 Extents)
{
    /// <summary>The centre point.</summary>
    public Vector3 Center = Center;
    /// <summary>Half the size along each axis.</summary>
    public Vector3 Extents = Extents;

    /// <summary>The corner with the smallest coordinates.</summary>
    public readonly Vector3 Min => Center - Extents;
    /// <summary>The corner with the largest coordinates.</summary>
    public readonly Vector3 Max => Center + Extents;

    /// <summary>Creates a box from its minimum and maximum corners.</summary>
    public static Box Between(Vector3 min, Vector3 max) => new((min + max) * 0.5f, (max - min) * 0.5f);

    /// <summary>The smallest box that contains the points; an empty box at the origin if there are none.</summary>
    public static Box Around(ReadOnlySpan<Vector3> points)
    {
        if (points.IsEmpty)
            return default;
        Vector3 min = points[0], max = min;
        foreach (Vector3 point in points)
        {
            min = Vector3.Min(min, point);
            max = Vector3.Max(max, point);
        }

        return Between(min, max);
    }

    /// <summary>The axis-aligned box around this one after an affine transform.</summary>
    public readonly Box Transformed(in Matrix4 matrix)
    {
        ref readonly Matrix4x4 m = ref matrix.Columns;
        Vector4 extents = Vector4.Abs(m.X) * Extents.X + Vector4.Abs(m.Y) * Extents.Y + Vector4.Abs(m.Z) * Extents.Z;
        return new(Vector3.Transform(Center, m), extents.AsVector3());
    }

    /// <summary>Grows this box to contain a point.</summary>
    public void Enclose(Vector3 p) => this = Between(Vector3.Min(Min, p), Vector3.Max(Max, p));

    /// <summary>Grows this box to contain another box.</summary>
    public void Enclose(Box b) => this = Between(Vector3.Min(Min, b.Min), Vector3.Max(Max, b.Max));

    /// <summary>Whether the boxes intersect; touching counts.</summary>
    public readonly bool Overlaps(Box b)
    {
        Vector3 min = Min, max = Max, otherMin = b.Min, otherMax = b.Max;
        return min.X <= otherMax.X && max.X >= otherMin.X
            && min.Y <= otherMax.Y && max.Y >= otherMin.Y
            && min.Z <= otherMax.Z && max.Z >= otherMin.Z;
    }
}
