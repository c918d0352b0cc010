namespace Engine.Maths;

/// <summary>A box along the axes: its centre and half its size.</summary>
/// <param name="Center">The middle.</param>
/// <param name="Extents">Half the size along each axis.</param>
public record struct Box(Vector3 Center, Vector3 Extents)
{
    /// <summary>The middle.</summary>
    public Vector3 Center = Center;
    /// <summary>Half the size along each axis.</summary>
    public Vector3 Extents = Extents;

    /// <summary>The corner with the smallest coordinates.</summary>
    public readonly Vector3 Min => Center - Extents;
    /// <summary>The corner with the largest coordinates.</summary>
    public readonly Vector3 Max => Center + Extents;

    /// <summary>The box between two corners.</summary>
    public static Box Between(Vector3 min, Vector3 max) => new((min + max) * 0.5f, (max - min) * 0.5f);

    /// <summary>The smallest box around some points; empty and at the origin without any.</summary>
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

    /// <summary>Grows until a point is inside.</summary>
    public void Enclose(Vector3 p) => this = Between(Vector3.Min(Min, p), Vector3.Max(Max, p));

    /// <summary>Grows until another box is inside.</summary>
    public void Enclose(Box b) => this = Between(Vector3.Min(Min, b.Min), Vector3.Max(Max, b.Max));

    /// <summary>Whether both share at least a point; touching counts.</summary>
    public readonly bool Overlaps(Box b)
    {
        Vector3 min = Min, max = Max, otherMin = b.Min, otherMax = b.Max;
        return min.X <= otherMax.X && max.X >= otherMin.X
            && min.Y <= otherMax.Y && max.Y >= otherMin.Y
            && min.Z <= otherMax.Z && max.Z >= otherMin.Z;
    }
}
