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
